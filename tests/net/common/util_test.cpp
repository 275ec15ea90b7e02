#include "net/common/util.h"

#include <gmock/gmock.h>

#include "net/common/opt.h"
#include "net/common/property_name.h"

namespace Vornholt::Common {
namespace {

using Engine::DateTime;

DateTime AfterEpoch(double seconds) { return DateTime::UnixEpoch.AddSeconds(seconds); }

TEST(Util, UnixTimeRoundsHalvesToTheEvenSecond) {
    const struct {
        double seconds;
        int64_t timestamp;
    } cases[] = {{1.5, 2}, {2.5, 2}, {2.6, 3}, {-0.5, 0}, {-1.5, -2}, {-1.4, -1}, {1e9, 1000000000}};
    for (const auto& [seconds, timestamp] : cases)
        EXPECT_EQ(Util::DateTimeToUnixTimestamp(AfterEpoch(seconds)), timestamp) << seconds;

    EXPECT_EQ(Util::UnixTimestampToDateTime(-62135596800), DateTime::Min);
    EXPECT_THROW(Util::UnixTimestampToDateTime(INT64_MAX), std::out_of_range);
}

TEST(Util, UnixTimeWithMilliseconds) {
    EXPECT_EQ(Util::DateTimeToUnixTimestampWithMilliseconds(AfterEpoch(1.6)), "1.600");
    EXPECT_EQ(Util::DateTimeToUnixTimestampWithMilliseconds(AfterEpoch(2.005)), "2.005");
}

TEST(Extensions, RemoveWhitespaceKnowsUnicode) {
    EXPECT_EQ(Extensions::RemoveWhitespace(" a b\t\u00e9\u2003\u3000\u0420\u0085\r\n"), "ab\u00e9\u0420");
}

TEST(Extensions, AnAbsentObjectIsNamed) {
    EXPECT_THAT([] { Extensions::NotNull<int>(nullptr, "player"); },
                testing::ThrowsMessage<std::invalid_argument>("player"));
}

TEST(VersionHelper, ComparesNumbersNotTexts) {
    EXPECT_THAT(VersionHelper::ParseVersion("1.2.3.4"), testing::ElementsAre(1, 2, 3));
    EXPECT_TRUE(VersionHelper::IsVersionGreater("1.10.0", "1.9.9"));
    EXPECT_FALSE(VersionHelper::IsVersionGreater("2.0.0", "2.0.0"));
    EXPECT_TRUE(VersionHelper::IsVersionGreaterOrEqual("2.0.0", "2.0.0"));
    for (const char* text : {"", "1.2", "1.x.3", "1.2.3x", "1..3", "1.2.99999999999"})
        EXPECT_THROW(VersionHelper::ParseVersion(text), std::invalid_argument) << text;
}

TEST(Opt, HoldsAValueOrNone) {
    EXPECT_EQ(Opt<int*>::Create(nullptr), Opt<>::None);
    EXPECT_FALSE(Opt<int>::Create(0) == Opt<>::None);
    const auto length = [](const std::string& text) { return text.size(); };
    EXPECT_EQ(Opt<std::string>("four").Map(length).OrElse(9), 4u);
    EXPECT_EQ(Opt<std::string>().Map(length).OrElse(9), 9u);
}

struct ViewModel {
    int Width = 0, Height = 0, Hidden = 0;
    static void Fields(auto&& f) {
        f(Engine::Member<&ViewModel::Width>);
        f(Engine::Member<&ViewModel::Height>);
    }
};

TEST(PropertyName, IsTheNameInTheFieldList) {
    EXPECT_EQ(PropertyName::Create(&ViewModel::Height).ToString(), "Height");
    EXPECT_THROW(PropertyName::Create(&ViewModel::Hidden), std::invalid_argument);
}

}  // namespace
}  // namespace Vornholt::Common
