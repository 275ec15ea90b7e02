/*
 * Checks the translated texts against each other and against the code and records that use them.
 * The helpers read the translation files into maps from id to text, take placeholders out of a
 * text, and search the source tree for calls. English serves as the measure: translations are
 * compared with its placeholders, and ids found in code or records are looked up in it.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "engine/assets/resources.h"
#include "game/core/records/tank_equipment.h"
#include "nls/localization_manager.h"
#include "nls/static_string_resource.h"
#include "nls/xliff_importer.h"

namespace Vornholt::NLS {

namespace {

using Texts = std::map<std::string, std::string>;

/// As the files have them, without any fallback.
Texts TextsIn(const LanguageInfo& language) {
    // Where both files have the same id, the static one wins because it is read second.
    Texts texts;
    for (const std::string& file : {language.LanguageTranslationFile, language.LanguageStaticTranslationFile}) {
        const auto units = ImportXliff(Engine::Resources::Load<Engine::TextAsset>(file)->Text);
        for (const TranslationUnit& unit : units.value()) texts[unit.ResourceId] = unit.ResourceString;
    }
    return texts;
}

// Read once and shared by the tests. It takes the first available language, so English has to stay
// at the head of that list.
const Texts& English() {
    static const Texts texts = TextsIn(NLSDefinitions::GetAvailableLanguages().at(0));
    return texts;
}

/// What the first group of the pattern matches.
std::set<std::string> AllOf(const std::regex& pattern, const std::string& text) {
    return {std::sregex_token_iterator(text.begin(), text.end(), pattern, 1), {}};
}

/// "0" of "{0:0.0}", "Damage" of "{Damage}".
std::set<std::string> PlaceholdersIn(const std::string& text) {
    // The name ends at a colon, and the format after it is dropped. As the result is a set, a
    // placeholder used twice counts once.
    static const std::regex placeholder(R"(\{([^{}:]+)[^{}]*\})");
    return AllOf(placeholder, text);
}

/// A translation may spell out a word that English takes from a variable, but it takes every numbered value.
bool FillsLike(const std::string& translation, const std::string& english) {
    // A "0" in the English text marks numbered values: "{0} of {1}" demands exactly 0 and 1. With
    // "{Damage} in {Radius}", a translation may use Damage alone, but no name that English lacks.
    const auto own = PlaceholdersIn(translation), wanted = PlaceholdersIn(english);
    return wanted.contains("0") ? own == wanted : std::ranges::includes(wanted, own);
}

/// The source files of the game that hold the word.
std::map<std::string, std::string> SourcesWith(std::string_view word) {
    std::map<std::string, std::string> sources;
    // The path is relative, so the tests have to run from the directory that holds src.
    for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
        if (!file.is_regular_file()) continue;
        std::string text;
        // With a null character as the delimiter, a text file is read whole instead of line by
        // line.
        std::getline(std::ifstream(file.path()), text, '\0');
        if (text.find(word) != text.npos) sources[file.path().string()] = text;
    }
    return sources;
}

/// The text begins with the opening bracket of the call.
size_t CountArguments(std::string_view call) {
    // Counts the commas directly inside the outer brackets: "(a, f(b, c))" has one there and so
    // two arguments. "()" closes at position 1 and gives 0, as does a call whose bracket is not
    // closed.
    size_t commas = 0;
    int depth = 0;
    for (size_t at = 0; at < call.size(); ++at) {
        // Jumps to the closing quote, so that commas and brackets within a string do not count.
        if (call[at] == '"') at = call.find('"', at + 1);
        depth += (call[at] == '(' || call[at] == '{') - (call[at] == ')' || call[at] == '}');
        commas += depth == 1 && call[at] == ',';
        if (depth == 0) return at == 1 ? 0 : commas + 1;
    }
    return 0;
}

}  // namespace

TEST(Texts, EveryTextIsThereInEveryLanguageWithTheSamePlaceholders) {
    for (const LanguageInfo& language : NLSDefinitions::GetAvailableLanguages()) {
        // An id that English does not have makes the lookup throw, which fails the test as well.
        for (const auto& [id, text] : TextsIn(language)) {
            if (text.empty()) {
                ADD_FAILURE() << id << " has no text in \"" << language.LanguageCode << "\": see Localization/Sources/";
            } else if (!FillsLike(text, English().at(id))) {
                ADD_FAILURE() << id << " has other placeholders in \"" << language.LanguageCode << "\" than in English";
            }
        }
    }
}

TEST(Texts, EveryStaticStringHasItsText) {
    // The macro turns each row of the included list into an element, so a string added there is
    // checked without a change here.
    const StaticString rows[] = {
#define ROW(name) StaticStringResource::name,
#include "nls/static_strings.def"
#undef ROW
    };
    for (const StaticString& row : rows) EXPECT_TRUE(English().contains(row.ResourceId())) << row.ResourceId();
}

TEST(Texts, EveryTankDesignHasAName) {
    for (const std::string& id : Engine::Resources::Store().Ids("GameData/TankDesigns/")) {
        // The name of a design is itself the id of a text.
        const std::string& name = Engine::Resources::Load<Game::Core::TankDesignSpecification>(id)->Name;
        EXPECT_TRUE(English().contains(name)) << id << ": " << name << " has no text: see Localization/Sources/";
    }
}

TEST(Texts, EveryIdThatCodeLooksUpHasItsText) {
    // Finds calls whose only argument is a string literal; ids that are put together at run time
    // are not seen.
    const std::regex lookUp(R"re(Localize\("([^"]+)"\))re");
    for (const auto& [path, source] : SourcesWith("Localize(\"")) {
        for (const std::string& id : AllOf(lookUp, source)) EXPECT_TRUE(English().contains(id)) << path << ": " << id;
    }
}

TEST(Texts, AStaticStringThatCodeFillsInHasAPlaceForEachValue) {
    // The match ends with the opening bracket, and its group is the name of the string.
    const std::regex call(R"((?:StaticStringResource|Texts|Strings)::(\w+)\()");
    int calls = 0;
    for (const auto& [path, source] : SourcesWith("StaticStringResource")) {
        for (std::sregex_iterator found(source.begin(), source.end(), call), end; found != end; ++found) {
            const auto text = English().find(found->str(1) + ".Static");
            // One step back from the end of the match is the opening bracket, where CountArguments
            // has to begin.
            const size_t values =
                CountArguments(std::string_view(source).substr(found->position() + found->length() - 1));
            // Calls without arguments fill nothing in, and names without a text of their own are
            // other functions or covered elsewhere.
            if (text == English().end() || values == 0) continue;
            // Two values ask for the places 0 and 1. The English text must have exactly these, so
            // both an unused value and a place without a value fail.
            std::set<std::string> places;
            while (places.size() < values) places.insert(std::to_string(places.size()));
            EXPECT_EQ(PlaceholdersIn(text->second), places) << path << ": " << text->first;
            ++calls;
        }
    }
    // Fails if the pattern no longer matches the way the code calls these strings.
    EXPECT_GT(calls, 0);
}

}  // namespace Vornholt::NLS
