/*
 * Replaces the braces of a description in two passes that share one scanner, ReplaceBraces. Fill
 * puts in variables as text; Calculate hands each formula to muParser and colours the result. Fill
 * meets the formulas first, but looks up all that stands between the braces as one name: !{Damage
 * * 2} asks for "Damage * 2", finds no such variable and stays for Calculate.
 */
#include "ui/widgets/tooltip_formatter.h"

#include <muParser.h>

#include <optional>

#include "client/context/client_configuration.h"
#include "client/context/client_statics.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Vornholt::UI {

namespace {

using Variables = TooltipFormatter::Variables;

/// Calls `replace` with what stands between each `opening` and the next closing brace of its line. Where it answers
/// none, the text stays.
std::string ReplaceBraces(std::string_view text, std::string_view opening, auto&& replace) {
    std::string result;
    for (size_t open; (open = text.find(opening)) != text.npos;) {
        const size_t inside = open + opening.size();
        // The search starts one character in, so a name or formula has at least one character.
        const size_t close = text.find('}', inside + 1);
        // Without a line break the find gives npos, which is above the position of a found brace;
        // with neither, npos < npos is false and the brace counts as unclosed.
        const bool isClosed = close < text.find('\n', inside);
        const std::optional<std::string> value = isClosed ? replace(text.substr(inside, close - inside)) : std::nullopt;
        // Behind an unclosed brace the scan goes on at once, so that later ones are still found.
        const size_t next = isClosed ? close + 1 : inside;
        result.append(text.substr(0, value ? open : next)).append(value.value_or(""));
        text.remove_prefix(next);
    }
    return result.append(text);
}

/// Throws the parser's error for a malformed formula, and for a name that is no number.
float Evaluate(std::string_view formula, const Variables& variables) {
    mu::Parser parser;
    parser.SetExpr(std::string(formula));
    // Walks over a copy, since DefineConst changes the parser that owns the list.
    for (const auto& [name, unused] : mu::varmap_type(parser.GetUsedVar())) {
        const auto variable = variables.find(name);
        if (variable == variables.end()) continue;
        if (const auto* number = std::get_if<float>(&variable->second)) parser.DefineConst(name, *number);
        if (const auto* number = std::get_if<int32_t>(&variable->second)) parser.DefineConst(name, *number);
    }
    // Records hold single precision: more digits would show its rounding.
    return static_cast<float>(parser.Eval());
}

}  // namespace

std::string TooltipFormatter::Fill(const std::string& input, const Variables& variables) {
    return ReplaceBraces(input, "{", [&](std::string_view name) -> std::optional<std::string> {
        const auto variable = variables.find(name);
        if (variable == variables.end()) return {};
        return std::visit([](const auto& value) { return Engine::FormatLocal("{0}", value); }, variable->second);
    });
}

std::string TooltipFormatter::Calculate(const std::string& input, const Variables& variables) {
    const Color& color = Configuration().AttributeValueCurrentLevel;
    try {
        return ReplaceBraces(input, "!{", [&](std::string_view formula) -> std::optional<std::string> {
            return Game::Client::AddColorTags(Engine::FormatLocal("{0}", Evaluate(formula, variables)), color);
        });
    } catch (const mu::ParserError& error) {
        static const Logger log = Logger::Get("TooltipFormatter");
        log.Error("Failed to evaluate Tooltip expression " + input, std::invalid_argument(error.GetMsg()));
        // The exception has left ReplaceBraces midway, so the results of earlier formulas in this
        // text are dropped too.
        return input;
    }
}

std::string TooltipFormatter::Describe(const std::string& input, const Variables& variables) {
    return Calculate(Fill(input, variables), variables);
}

std::string TooltipFormatter::RemoveColorTags(std::string text) {
    for (const std::string_view tag : {"<color=", "</color"}) {
        for (size_t open; (open = text.find(tag)) != text.npos;) {
            const size_t close = text.find('>', open);
            // An unclosed tag stays; without the break, find would return it again for ever.
            if (close == text.npos) break;
            text.erase(open, close + 1 - open);
        }
    }
    return text;
}

}  // namespace Vornholt::UI
