/*
 * Holds the built-in table of the 24 tanks and returns a copy at each call. The rows go by display
 * name, not by id, so a row's position says nothing about its TankId: Tank020 stands second,
 * Tank016 last. A look-up has to compare the id text.
 */
#include "net/common/tank_meta_data.h"

namespace Vornholt::Common {

// The id texts repeat the member names of the TankId enumeration, whose values start at 0, so
// "Tank024" has the value 23. Each row is filled by position, and two of the flags at its end
// could be swapped without a compile error. A row too many does not compile, but a missing one
// leaves an empty record at the end.
std::array<TankMetaData, 24> TankMetaData::AllTanks() {
    // Id, name, role, tier, for developers only, played by bots, in the rotation of free tanks.
    return {{
        {"Tank001", "Acid", "HighTech", 3, false, true, true},
        {"Tank020", "Atlas", "Titan", 1, true, false, true},
        {"Tank002", "Battering Ram", "Titan", 1, false, true, true},
        {"Tank024", "Behemoth", "Predator", 1, false, true, true},
        {"Tank003", "Berserker", "Titan", 1, false, true, true},
        {"Tank004", "Bounty Hunter", "Predator", 2, false, true, true},
        {"Tank005", "Chronos", "Titan", 1, false, true, true},
        {"Tank019", "Cryo", "Support", 3, true, false, true},
        {"Tank006", "Cyberjack", "Support", 3, false, true, true},
        {"Tank007", "Deadeye", "Predator", 2, false, true, true},
        {"Tank023", "Devastator", "Titan", 3, true, false, true},
        {"Tank021", "Drone Hive", "Support", 3, true, false, true},
        {"Tank008", "Firestarter", "HighTech", 3, false, true, true},
        {"Tank022", "Ghost", "Predator", 3, true, false, false},
        {"Tank009", "Nano", "Support", 3, false, true, true},
        {"Tank010", "Pioneer", "Support", 3, false, true, true},
        {"Tank011", "Praetorian", "Support", 3, false, true, true},
        {"Tank012", "Prism", "HighTech", 3, false, true, true},
        {"Tank013", "Raptor", "Predator", 2, false, true, true},
        {"Tank014", "Salvager", "Titan", 1, false, true, true},
        {"Tank015", "Shredder", "Predator", 2, false, true, true},
        {"Tank018", "Sonic", "HighTech", 3, true, false, true},
        {"Tank017", "Vulcan", "Predator", 1, false, true, true},
        {"Tank016", "Warhead", "HighTech", 3, false, true, true},
    }};
}

}  // namespace Vornholt::Common
