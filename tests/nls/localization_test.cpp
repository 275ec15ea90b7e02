/*
 * Checks how translated texts are read from XLIFF, stored, chosen by language and turned into what
 * the player sees. Small documents are built by two helpers and loaded into a store that belongs
 * to the test, while the tests that go through NLSAdapter work on its shared store and therefore
 * set the language before they read. Change notifications are checked by counting calls on a
 * listener.
 */
#include <gmock/gmock.h>

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/services/device.h"
#include "nls/nls_adapter.h"
#include "nls/skill_value_texts.h"
#include "nls/static_string_resource.h"
#include "nls/xliff_importer.h"

namespace Vornholt::NLS {

namespace {

// The attributes are in single quotes, so the units passed in may use either kind of quote.
std::string Xliff(const std::string& units) {
    return "<xliff xmlns='urn:oasis:names:tc:xliff:document:1.2'><file><body>" + units + "</body></file></xliff>";
}

// The text goes in unescaped, so it must be valid inside XML. There is no target element: the
// language of a unit is that of its source, which is how the tests write Russian units too.
std::string Unit(const char* id, const char* language, const char* text) {
    return Engine::Format("<trans-unit id='{0}'><source xml:lang='{1}'>{2}</source></trans-unit>", id, language, text);
}

struct Listener : Engine::Referable {
    int Calls = 0;
    void Count() { ++Calls; }
};

}  // namespace

TEST(XliffImport, TheTargetWinsOverTheSourceAlsoWhenItIsEmpty) {
    // Unit "a" shows that inline markup is stripped, that the first note counts and that "YES" is
    // accepted in capitals. Unit "b" sits in a group and has a blank target, which still beats the
    // English source. The last two lack an id or a language and are dropped.
    const auto units = ImportXliff(Xliff(R"(
        <trans-unit id="a" maxwidth="12" translate="YES"><source xml:lang="en">One</source>
          <target xml:lang="ru">О<g>дин</g></target><note>first</note><note>second</note></trans-unit>
        <group><trans-unit id="b" translate="no"><source xml:lang="en">Two</source><target xml:lang="ru"> </target></trans-unit></group>
        <trans-unit><source xml:lang="en">no id</source></trans-unit>
        <trans-unit id="c"><source>no language</source></trans-unit>)"));
    using testing::FieldsAre;
    // The fields are id, language, text, note, maximum width and whether to translate. A missing
    // width gives 0.
    EXPECT_THAT(units.value(), testing::ElementsAre(FieldsAre("a", "ru", "Один", "first", 12, true),
                                                    FieldsAre("b", "ru", "", "", 0, false)));
}

TEST(TranslationStore, FallsBackToEnglishAndThenToTheId) {
    LocalizationManagerXLIFF store("ru", "en");
    store.LoadXLiff(Xliff(Unit("both", "en", "old") + Unit("both", "ru", "да") + Unit("english", "en", "only")));
    // A later file replaces "old" by "yes", but its empty Russian text does not displace the one
    // already there.
    store.LoadXLiff(Xliff(Unit("both", "en", "yes") + Unit("both", "ru", "")));
    // A document that cannot be parsed must leave the loaded texts as they are.
    store.LoadXLiff("<xliff");
    EXPECT_EQ(store.GetLocalizedString("both"), "да");
    EXPECT_EQ(store.GetLocalizedString("both", "en"), "yes");
    EXPECT_EQ(store.GetLocalizedString("english"), "only");
    // Ids are case-sensitive, and an unknown id comes back as its own text.
    EXPECT_EQ(store.GetLocalizedString("Both"), "Both");
    EXPECT_EQ(store.GetLocalizedStringWithDefault("none", "default"), "default");
}

TEST(TranslationStore, OnlyAnotherListedLanguageIsAChange) {
    LocalizationManagerXLIFF store("xx", "en");
    Listener listener;
    store.PrimaryLanguageChanged.Add(&listener, &Listener::Count);
    // The store ends in "ru", so the move to Russian has to be the one notification. "en" must
    // raise none, so a store begun with the unlisted "xx" already counts as English, and repeating
    // "ru" must raise none either.
    for (const char* code : {"en", "RU", "", "ru", "ru"}) store.SetPrimaryLanguageCode(code);
    EXPECT_EQ(listener.Calls, 1);
    EXPECT_EQ(store.PrimaryLanguageCode(), "ru");
    EXPECT_EQ(store.PrimaryGlobalChatLanguageCode(), "en");
}

TEST(TranslationStore, DownloadedTextsReplaceTheOldOnesOnlyWhenAllFilesAreSound) {
    LocalizationManagerXLIFF store("en", "en");
    store.LoadXLiff(Xliff(Unit("old", "en", "Old")));
    Listener listener;
    store.PrimaryLanguageChanged.Add(&listener, &Listener::Count);
    const std::string sound = Xliff(Unit("new", "en", "New"));
    // The second document is cut off inside its source tag. One bad file rejects the whole set,
    // including the sound one before it.
    EXPECT_FALSE(store.ReplaceResources(std::vector{sound, sound.substr(0, 90)}));
    // This is well-formed XML, but not XLIFF, and is refused as well.
    EXPECT_FALSE(store.ReplaceResources(std::vector<std::string>{"<html/>"}));
    EXPECT_EQ(store.GetLocalizedString("old"), "Old");
    EXPECT_TRUE(store.ReplaceResources(std::vector{sound}));
    // "old" is no longer known and comes back as its id, while "new" yields "New".
    EXPECT_EQ(store.GetLocalizedString("old") + store.GetLocalizedString("new"), "oldNew");
    // The two refused sets must not have notified anyone.
    EXPECT_EQ(listener.Calls, 1);
}

TEST(StartLanguage, IsThePlayersChoiceElseThatOfTheDeviceElseEnglish) {
    using enum Engine::SystemLanguage;
    // A stored choice beats the device's language. An unlisted choice such as "xx" leads to
    // English and not back to the device's Russian.
    const struct {
        Engine::SystemLanguage Device;
        const char *Stored, *Chosen;
    } cases[] = {{Russian, "", "ru"},   {Russian, "en", "en"}, {Thai, "ru", "ru"},
                 {Russian, "xx", "en"}, {Basque, "", "en"},    {Unknown, "", "en"}};
    for (const auto& row : cases) {
        Engine::Device::Current().Language = row.Device;
        NLSAdapter::StoredLanguageCode = row.Stored;
        EXPECT_EQ(NLSAdapter::SpawnLocalizationMananger()->PrimaryLanguageCode(), row.Chosen) << NameOf(row.Device);
    }
}

TEST(StaticStrings, FollowTheLanguage) {
    // The static strings read from this shared store, so a language set here must show in the next
    // call and not be cached for good.
    LocalizationManagerXLIFF& store = NLSAdapter::LocalizationManager();
    store.SetPrimaryLanguageCode("ru");
    EXPECT_EQ(StaticStringResource::GenericPopUpPositiveButtonYes(), "Да");
    store.SetPrimaryLanguageCode("en");
    EXPECT_EQ(StaticStringResource::GenericPopUpPositiveButtonYes(), "Yes");
}

TEST(TranslationStore, NamesKeysAsThePlayersKeyboardDoes) {
    LocalizationManagerXLIFF store("en", "en");
    // Only the names of keys are replaced. The numbered and named placeholders and the lone brace
    // have to survive for whoever fills them in later.
    store.LoadXLiff(Xliff(Unit("text", "en", "{W}{A} {0} {Damage} {")));
    Listener listener;
    store.PrimaryLanguageChanged.Add(&listener, &Listener::Count);
    const uint64_t english = store.Revision();
    EXPECT_EQ(store.GetLocalizedString("text"), "WA {0} {Damage} {");

    // The labels are indexed by letter, with A at 0. Here the A key is labelled Q and the W key Z,
    // so "{W}{A}" reads "ZQ".
    std::array<std::string, 26> french;
    french['A' - 'A'] = "Q";
    french['W' - 'A'] = "Z";
    // The same labels are set twice, yet the listener may hear of one change only.
    for (int times = 0; times < 2; ++times) Engine::Input::SetLabels(french);
    EXPECT_EQ(store.GetLocalizedString("text"), "ZQ {0} {Damage} {");
    EXPECT_EQ(store.GetLocalizedStringWithDefault("none", "{A}"), "Q");
    EXPECT_EQ(listener.Calls, 1);
    EXPECT_NE(store.Revision(), english) << "static strings look again";
    // The labels belong to Input and not to this store, so they are cleared for the tests that
    // follow.
    Engine::Input::SetLabels({});
}

TEST(SkillValues, AreLabelledRowsOfWhichSomeAreForTheLobbyOnly) {
    using enum Game::Core::SkillDescriptionValueType;
    NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("en");
    // "Energy" becomes part of the first label, in capitals. The Range row is marked as for the
    // lobby and left out, as is the row with the unknown type 101. A placeholder in a value stays
    // unfilled.
    const Game::Core::SkillDescriptionData rows[] = {
        {ResourceCost, "40", "Energy"}, {Damage, "{Damage}"}, {Range, "9", "", true}, {decltype(Range){101}, "?"}};
    EXPECT_EQ(ToString(rows), "ENERGY COST: <color=#9DD1FCFF>40</color>\nDAMAGE: <color=#9DD1FCFF>{Damage}</color>\n");
}

}  // namespace Vornholt::NLS
