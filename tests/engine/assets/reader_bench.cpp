/*
 * Measures how long it takes to read 600 generated unit files and to copy and destroy one loaded
 * unit. Units writes the XML for both benchmarks, and the Fields functions of Step and UnitLink
 * tell the reader which attributes and elements to fill in.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/memory_store.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/math/vector.h"

// What a server reads at its start: 600 records, here units with 18 settings and a script of ten steps each.
namespace Engine {

namespace {

struct Step : Asset {
    Ref<Step> Next, Other;
    float Seconds = 0;
    static void Fields(auto&& f) {
        // The ten steps stand side by side in Script without a Next of their own; LinksList chains
        // them through this field.
        f(Member<&Step::Next>, LinksList);
        f(Member<&Step::Other>);
        f(Member<&Step::Seconds>);
    }
};
static_assert(Registered<Step>);

struct UnitLink : Component {
    Vector3 Center;
    std::vector<std::string> Skills;
    std::string Id;
    Ref<Step> Script;
    Ref<UnitLink> Enemy;

    float Hull = 0, Armor = 0, Shield = 0, Range = 0, Sight = 0, Speed = 0, Turn = 0, Energy = 0, Repair = 0,
          Damage = 0;
    bool Cloaked = false, Detector = false, Respawns = false;
    static void Fields(auto&& f) {
        f(Member<&UnitLink::Hull>);
        f(Member<&UnitLink::Armor>);
        f(Member<&UnitLink::Shield>);
        f(Member<&UnitLink::Range>);
        f(Member<&UnitLink::Sight>);
        f(Member<&UnitLink::Speed>);
        f(Member<&UnitLink::Turn>);
        f(Member<&UnitLink::Energy>);
        f(Member<&UnitLink::Repair>);
        f(Member<&UnitLink::Damage>);
        f(Member<&UnitLink::Cloaked>);
        f(Member<&UnitLink::Detector>);
        f(Member<&UnitLink::Respawns>);
        f(Member<&UnitLink::Center>);
        f(Member<&UnitLink::Skills>);
        f(Member<&UnitLink::Id>);
        f(Member<&UnitLink::Script>);
        f(Member<&UnitLink::Enemy>);
    }
};
static_assert(Registered<UnitLink>);

std::map<std::string, std::string> Units(int count) {
    std::map<std::string, std::string> files;
    for (int i = 0; i < count; ++i) {
        std::string steps;
        // Other leads back to the first step, and from s0 to itself. The ids repeat in each file,
        // which works because "#s0" is looked up within its own file.
        for (int k = 0; k < 10; ++k) steps += "<Step id='s" + std::to_string(k) + "' Seconds='0.5' Other='#s0'/>\n";
        // The enemies form a ring: of 600 units, Unit599 names Unit0. With a count of 1 the unit
        // names itself.
        files["Unit" + std::to_string(i) + ".xml"] =
            "<template><object name='Unit' layer='Unit'><UnitLink Hull='1400' Armor='40' Shield='30' Range='28' "
            "Sight='45' Speed='11.5' Turn='140' Energy='400' Repair='4' Damage='85' Cloaked='false' Detector='true' "
            "Respawns='true' Center='0 1.7 0' Skills='Fire Shield Dash Storm' Id='Unit" +
            std::to_string(i) + "' Enemy='Unit" + std::to_string((i + 1) % count) + "'><Script>" + steps +
            "</Script></UnitLink><object name='turret' position='0 1.8 0'/></object></template>";
    }
    return files;
}

void LoadUnits(benchmark::State& state) {
    const auto files = Units(600);
    for (auto _ : state) {
        // A store returns the same asset when asked again, so each round needs a new one. Copying
        // the texts into it and destroying it are therefore part of the measured time.
        const auto store = std::make_shared<MemoryStore>(files);
        for (const std::string& id : store->Ids()) benchmark::DoNotOptimize(store->Load<UnitLink>(id)->Enemy.Get());
    }
}
BENCHMARK(LoadUnits)->Unit(benchmark::kMillisecond);

void InstantiateUnit(benchmark::State& state) {
    const auto store = std::make_shared<MemoryStore>(Units(1));
    const SceneObject& unit = *store->Load<SceneObject>("Unit0");
    // The copy is destroyed within the round, so copies do not pile up and slow down later rounds;
    // the time covers both.
    for (auto _ : state) DestroyNow(Instantiate(unit));
}
BENCHMARK(InstantiateUnit);

}  // namespace

}  // namespace Engine
