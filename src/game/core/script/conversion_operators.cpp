/*
 * Defines the script operators that turn a value of one type into another. Those with one source
 * are tables whose rows hold a reading function and, for most number conversions, a writing one
 * that passes a new value back to the source. The questions about teams and skills have reading
 * functions only. Operators with several inputs, or with a source of any type, are structs that
 * bind their inputs in CreateContainer.
 */
#include <algorithm>
#include <cmath>

#include "engine/math/scalar.h"
#include "game/core/script/operators.h"
#include "game/core/skill/skill_specification.h"
#include "net/common/match.h"
#include "net/common/team.h"

namespace Vornholt::Game::Core {

namespace {

using Common::Team;
using Engine::Register;
using Engine::Registered;

// ---- Numbers: writing one of these writes its source ----

constexpr auto writeThrough = [](auto& source, const auto& value) { source.SetVariable(value); };

// Writing does not undo the calculation. With OneMinusValue a source of 0.25 reads as 0.75;
// writing 0.6 sets the source to 0.6, which then reads as 0.4.
constexpr ConverterRow<float, float> absoluteFloatRows[] = {
    {"Absolute", [](auto& v) { return std::abs(v.Variable()); }, writeThrough},
    {"OneMinusValue", [](auto& v) { return 1 - v.Variable(); }, writeThrough},
};
const Register<Operator<absoluteFloatRows>> absoluteFloatConverter("AbsoluteFloatConverterSpecification");

constexpr ConverterRow<int32_t, int32_t> absoluteIntRows[] = {
    {"Absolute",
     [](auto& v) {
         const int32_t value = v.Variable();
         // Negating through the wrapping subtraction keeps the smallest number defined:
         // -2147483648 stays as it is, where std::abs would be undefined.
         return value < 0 ? SubstractInt(0, value) : value;
     },
     writeThrough},
};
const Register<Operator<absoluteIntRows>> absoluteIntConverter("AbsoluteIntConverterSpecification");

// A float holds whole numbers exactly only up to 16777216, so writing 16777217 stores 16777216 in
// the source.
constexpr auto writeFloat = [](auto& source, const int32_t& value) { source.SetVariable(static_cast<float>(value)); };

// Floor and Ceil round before the conversion, which matters below zero: -1.5 gives -2 with Floor
// and -1 with Ceil.
constexpr ConverterRow<int32_t, float> floatToIntRows[] = {
    {"Floor", [](auto& v) { return Engine::ToInt(std::floor(v.Variable())); }, writeFloat},
    {"Round", [](auto& v) { return Engine::RoundToInt(v.Variable()); }, writeFloat},
    {"Ceil", [](auto& v) { return Engine::ToInt(std::ceil(v.Variable())); }, writeFloat},
};
const Register<Operator<floatToIntRows>> floatToIntConverter("FloatToIntConverterSpecification");

// The mirror of the table above: reading converts to float, and writing goes back through ToInt.
constexpr ConverterRow<float, int32_t> intToFloatRows[] = {
    {"", [](auto& v) { return static_cast<float>(v.Variable()); },
     [](auto& source, const float& value) { source.SetVariable(Engine::ToInt(value)); }},
};
const Register<Operator<intToFloatRows>> intToFloatConverter("IntToFloatConverterSpecification");

// Gives no writing function, unlike the number tables above.
constexpr ConverterRow<Common::TutorialResponseEventType, float> floatToResponseRows[] = {
    {"", [](auto& v) { return static_cast<Common::TutorialResponseEventType>(Engine::ToInt(v.Variable())); }},
};
const Register<Operator<floatToResponseRows>> floatToTutorialResponseEventTypeConverter(
    "FloatToTutorialResponseEventTypeConverterSpecification");

// ---- Questions ----

constexpr ConverterRow<bool, Team> teamBoolRows[] = {
    {"IsPlayerTeam", [](auto& v) { return Common::Teams::IsPlayerTeam(v.Variable()); }},
    {"IsPlayerOrAITeam",
     [](auto& v) { return Common::Teams::IsPlayerTeam(v.Variable()) || v.Variable() == Team::TeamAI; }},
    {"IsAITeam", [](auto& v) { return v.Variable() == Team::TeamAI; }},
    {"IsTeam1", [](auto& v) { return v.Variable() == Team::Team01; }},
    {"IsTeam2", [](auto& v) { return v.Variable() == Team::Team02; }},
};
// The answers overlap: TeamAI satisfies both IsPlayerOrAITeam and IsAITeam.
const Register<Operator<teamBoolRows>> teamBoolConverter("TeamBoolConverterSpecification");

// Makes one plain function per targeting type, which a row can then point to.
template <SkillTargetingType type>
bool IsAimed(const IGenericVariableContainer<Ref<const SkillSpecification>>& source) {
    // The cast yields null both for no skill and for one that users do not trigger, and the answer
    // is then false.
    const auto* skill = dynamic_cast<const UserTriggeredSkillSpecification*>(source.Variable().Get());
    return skill && skill->TargetingType == type;
}

// With no skill, IsNull alone is true. A skill of a kind that users do not trigger gets false from
// every row.
constexpr ConverterRow<bool, const SkillSpecification> skillSpecificationBoolRows[] = {
    {"IsNull", [](auto& v) { return v.Variable() == nullptr; }},
    {"IsDirectSkill", IsAimed<SkillTargetingType::Direct>},
    {"IsUnitSkill", IsAimed<SkillTargetingType::Unit>},
    {"IsDirectionSkill", IsAimed<SkillTargetingType::Direction>},
    {"IsAreaSkill", IsAimed<SkillTargetingType::Area>},
    {"IsAreaRangeOnlySkill", IsAimed<SkillTargetingType::AreaRangeOnly>},
    {"IsPassiveSkill", IsAimed<SkillTargetingType::Passive>},
};
const Register<Operator<skillSpecificationBoolRows>> skillBoolConverter("SkillSpecificationBoolConverterSpecification");

// ---- Lists, texts, colours ----

struct ListItemRow {
    std::string_view Name;
    // The index is 64 bits wide, so that subtracting 1 from the smallest 32-bit index cannot
    // overflow.
    float (*Read)(const std::vector<float>& list, int64_t index);
};
// For the list 10, 20, 30, index 1 gives 20 with Get and 10 with OneBasedIndex; Nearest gives 30
// for index 7 and 10 for -1. Outside the list, Get and OneBasedIndex throw std::out_of_range.
constexpr ListItemRow floatListItemRows[] = {
    {"Get", [](const auto& list, int64_t index) { return list.at(index); }},
    {"Nearest",
     [](const auto& list, int64_t index) {
         // The empty list must be handled first: its upper bound would be -1, below the lower
         // bound, and std::clamp is undefined then.
         return list.empty() ? 0 : list[std::clamp<int64_t>(index, 0, std::ssize(list) - 1)];
     }},
    {"OneBasedIndex", [](const auto& list, int64_t index) { return list.at(index - 1); }},
};

struct FloatListItemConverterSpecification final : OperatorSpecification<float, ListItemRow> {
    Variable<int32_t> IndexVariableSpecification;
    Variable<FloatList> SourceVariableSpecification;

    FloatListItemConverterSpecification() : OperatorSpecification(floatListItemRows) {}

    static void Fields(auto&& f) {
        f(Extends<FloatListItemConverterSpecification, OperatorSpecification<float, ListItemRow>>);
        f(Member<&FloatListItemConverterSpecification::IndexVariableSpecification>);
        f(Member<&FloatListItemConverterSpecification::SourceVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<float>([read = row->Read, source = Bind(SourceVariableSpecification, asker),
                                index = Bind(IndexVariableSpecification, asker)] {
            const int32_t i = index->Variable();
            const FloatList list = source->Variable();
            // A missing list gives 0 with every row, whereas a list that is present but empty does
            // so only with Nearest.
            return list ? read(*list, i) : 0;
        });
    }
};
static_assert(Registered<FloatListItemConverterSpecification>);

struct VariableToStringConverterSpecification final : GenericVariableSpecification<Text> {
    Ref<const VariableSpecification> SourceVariableSpecification;

    static void Fields(auto&& f) {
        f(Extends<VariableToStringConverterSpecification, GenericVariableSpecification<Text>>);
        f(Member<&VariableToStringConverterSpecification::SourceVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // The source may be a variable of any type, so it is reached through GetBase instead of
        // Bind, and an unset one has to be caught here before it is used.
        if (!SourceVariableSpecification) throw MissingInput(&SourceVariableSpecification);
        return Computed<Text>([source = SourceVariableSpecification->GetBase(asker)] {
            source->Text();  // the first look asks what kind of value it is: one that is drawn is drawn twice
            return source->Text();
        });
    }
};
static_assert(Registered<VariableToStringConverterSpecification>);

constexpr OnlyRow mode0To1Rows[] = {{"Mode0To1"}};

struct FloatToColorConverterSpecification final : OperatorSpecification<Color, OnlyRow> {
    Variable<float> SourceVariableSpecificationA, SourceVariableSpecificationR, SourceVariableSpecificationG,
        SourceVariableSpecificationB;

    FloatToColorConverterSpecification() : OperatorSpecification(mode0To1Rows) {}

    static void Fields(auto&& f) {
        f(Extends<FloatToColorConverterSpecification, OperatorSpecification<Color, OnlyRow>>);
        f(Member<&FloatToColorConverterSpecification::SourceVariableSpecificationA>);
        f(Member<&FloatToColorConverterSpecification::SourceVariableSpecificationR>);
        f(Member<&FloatToColorConverterSpecification::SourceVariableSpecificationG>);
        f(Member<&FloatToColorConverterSpecification::SourceVariableSpecificationB>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // Each channel is bound once, and both lambdas share the results, so reading and writing
        // reach the same four variables.
        const auto a = Bind(SourceVariableSpecificationA, asker), r = Bind(SourceVariableSpecificationR, asker),
                   g = Bind(SourceVariableSpecificationG, asker), b = Bind(SourceVariableSpecificationB, asker);
        return Computed<Color>(
            [a, r, g, b] {
                // Alpha is read first, then the braces fix the order red, green, blue. The order
                // matters for sources whose reading has an effect.
                const float alpha = a->Variable();
                return Color{r->Variable(), g->Variable(), b->Variable(), alpha};
            },
            [a, r, g, b](const Color& color) {
                // Writes in the same order as reading. If one variable serves several channels,
                // the last write stays: with all four on one variable it ends up with blue.
                a->SetVariable(color.A);
                r->SetVariable(color.R);
                g->SetVariable(color.G);
                b->SetVariable(color.B);
            });
    }
};
static_assert(Registered<FloatToColorConverterSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Core
