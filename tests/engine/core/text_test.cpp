/*
 * Pins down the exact texts that numbers, dates, enums and optional values turn into. Format
 * ignores the current culture, while FormatLocal and CompareLocal read the one that
 * Culture::SetCurrent chose. That choice is shared by the whole process, so the tests that switch
 * it stand on CultureTest, which puts en-US back. Most cases are tables of a value and its text.
 */
#include "engine/core/text.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/culture.h"

namespace Engine {
namespace {

// The gap between Apple = 0 and Pear = 4 leaves 3 without a name, which is how the fallback to a
// plain number is reached.
ENUM(Fruit, int32_t, Apple, Pear = 4);

// The destructor also runs after a failed ASSERT, so a test that stops early cannot hand its
// culture to the next one.
struct CultureTest : testing::Test {
    ~CultureTest() override { Culture::SetCurrent("en-US"); }
};

TEST(Text, ShowsNumbersInTheirShortestForm) {
    // A float gets at most seven significant digits: 1234567 still fits, while 16777216 has eight
    // and becomes 1.677722E+07. A double gets fifteen. Negative zero loses its sign.
    const std::pair<FormatValue, const char*> cases[] = {{0.1f, "0.1"},
                                                         {20.f, "20"},
                                                         {1 / 3.f, "0.3333333"},
                                                         {16777216.f, "1.677722E+07"},
                                                         {1234567.f, "1234567"},
                                                         {1e-5f, "1E-05"},
                                                         {-0.f, "0"},
                                                         {-INFINITY, "-Infinity"},
                                                         {1 / 3., "0.333333333333333"},
                                                         {true, "True"},
                                                         {Fruit::Pear, "Pear"},
                                                         {static_cast<Fruit>(3), "3"},
                                                         {UINT64_MAX, "18446744073709551615"},
                                                         {int8_t{-5}, "-5"}};
    for (const auto& [value, text] : cases) EXPECT_EQ(ToText(value), text);
}

TEST(Text, TakesWhatMayBeAbsent) {
    const std::optional<std::string> text = "a text that is too long for the small buffer of a string";
    // An empty optional becomes an empty text, not an error, so the bar stays at the end.
    EXPECT_EQ(Format("{0}|{1}", text, std::optional<std::string>()), *text + "|");
    EXPECT_EQ(Format("{0}|{1}", std::optional(7), std::optional<bool>()), "7|");
}

TEST(Text, JoinsValues) {
    EXPECT_EQ(Join(", ", std::vector<std::string>{"", "a", ""}), ", a, ");
    EXPECT_EQ(Join(",", std::vector<float>()), "");
}

TEST(Text, FormatsWithPatterns) {
    // A 0 in a pattern forces a digit and a # drops it when it is not needed, so 1.504 under 0.0#
    // gives 1.5. D2 counts digits without the sign, hence -07. A value that rounds to zero loses
    // its minus: -0.04 under F1 is 0.0.
    const struct {
        const char* format;
        FormatValue value;
        const char* text;
    } cases[] = {{"{0:0}", 12.7f, "13"},         {"{0:00}:", 4, "04:"},     {"{0:0.}", 3.f, "3"},
                 {"{0:0.0}", 12.04f, "12.0"},    {"{0:0.0}", 5, "5.0"},     {"{0:0.##}", 100, "100"},
                 {"{0:0.0#}", 1.504f, "1.5"},    {"{0:F1}", -0.04f, "0.0"}, {"{0:F2}", 1e10, "10000000000.00"},
                 {"{0:D2}", -7, "-07"},          {"{0:X2}", 10, "0A"},      {"{0:n1}", 1234567.89, "1,234,567.9"},
                 {"{0:n2}", -999.5f, "-999.50"}, {"{0:F1}", NAN, "NaN"}};
    for (const auto& [format, value, text] : cases) EXPECT_EQ(Format(format, {value}), text) << format;
}

TEST(Text, LeavesAloneWhatItCannotFill) {
    // Doubled braces give one brace. The inserted text "{0}" is not filled in again, and {2},
    // which has no argument, stays as written.
    EXPECT_EQ(Format("{{{0}}} {1} {2} {", 1, "{0}"), "{1} {0} {2} {");
    for (const char* format : {"{0:Q}", "{0:F}x}", "{-1}", "{}", "{0,5}", "{0", "}", "{0:F999999999999}", "{a}"})
        EXPECT_NO_THROW(Format(format, 1.5f));
    // D2 is for integers, so with 1.5 even a well-formed placeholder is left as it stands.
    EXPECT_EQ(Format("{0:Q} {} {a} {0:D2} {0,5}", 1.5f), "{0:Q} {} {a} {0:D2} {0,5}");
}

TEST_F(CultureTest, DatesFollowPatterns) {
    const DateTime date = DateTime::FromDate(2024, 3, 2, 15, 4, 5);
    // In a custom pattern hh counts twelve hours, so 15 becomes 03, while the short time of Format
    // keeps 15.
    EXPECT_EQ(Format("{0:t} {0:yyyy-MM-dd-hh-mm-ss} {0}", date), "15:04 2024-03-02-03-04-05 03/02/2024 15:04:05");
    EXPECT_EQ(FormatLocal("{0:d} {0:t}", date), "3/2/2024 3:04 PM");
    EXPECT_EQ(FormatLocal("{0:dddd, MMMM d, yyyy h:mm tt}", DateTime::UnixEpoch), "Thursday, January 1, 1970 12:00 AM");
    ASSERT_TRUE(Culture::SetCurrent("ru-RU"));
    EXPECT_EQ(FormatLocal("{0:d} {0:t}", date), "02.03.2024 15:04");
    EXPECT_EQ(FormatLocal("{0:dddd, d MMMM}", date), "суббота, 2 марта");
}

TEST_F(CultureTest, PlayersNeverReadTheRoundingOfSinglePrecision) {
    // The product 0.079f * 100 is not exactly 7.9 in single precision. FormatLocal rounds such
    // noise away, and -0.00001 becomes 0 here, although ToText would show a small number with an
    // exponent.
    const std::pair<float, const char*> cases[] = {{0.079f * 100, "7.9"},   {0.15f * 100 * 6, "90"}, {-0.00001f, "0"},
                                                   {0.0625f * 100, "6.25"}, {2.5f, "2.5"},           {INFINITY, "∞"}};
    Culture::SetCurrent("en-US");
    for (const auto& [value, text] : cases) EXPECT_EQ(FormatLocal("{0}", value), text);
}

TEST_F(CultureTest, OnlyLocalTextsFollowTheCulture) {
    ASSERT_TRUE(Culture::SetCurrent("de-DE"));
    EXPECT_EQ(FormatLocal("{0} {0:n1}", 1234.5f), "1234,5 1.234,5");
    EXPECT_EQ(Format("{0} {0:n1}", 1234.5f), "1234.5 1,234.5");
    // A name that is not known must leave the former culture in force.
    EXPECT_FALSE(Culture::SetCurrent("xx-Nowhere"));
    EXPECT_EQ(Culture::Current().Name, "de-DE");
}

TEST_F(CultureTest, KnowsCaseAndOrderOfEveryAlphabet) {
    // The sharp s grows into two letters, so upper case cannot be made letter by letter in place.
    EXPECT_EQ(ToUpper("Größe танк"), "GRÖSSE ТАНК");
    EXPECT_EQ(ToLower("ТАНК I"), "танк i");
    EXPECT_TRUE(EqualIgnoringCase("LocalHost", "localhost"));
    EXPECT_FALSE(EqualIgnoringCase("a", "b"));
    Culture::SetCurrent("ru-RU");
    // The code of ё comes after that of я, so a comparison by bytes would put these two words the
    // wrong way round.
    EXPECT_LT(CompareLocal("ёлка", "яма"), 0);
    EXPECT_GT(CompareLocal("b", "A"), 0);
    EXPECT_EQ(CompareLocal("b", "b"), 0);
}

}  // namespace
}  // namespace Engine
