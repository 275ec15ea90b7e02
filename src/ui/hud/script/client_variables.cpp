/*
 * Gives scripts access to things of the client: map objects and their places, the control type,
 * and objects of the scene and the HUD. In each specification CreateContainer binds the variables
 * it depends on once, and returns a container whose functions fetch the value when asked. Many of
 * these functions capture `this`, so a specification has to outlive the containers it made. What
 * cannot be found is mostly read as null or as a default value.
 */
#include <algorithm>

#include "client/context/cached_prefs.h"
#include "engine/core/require.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_map_object.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/objects/i_modifiable_object.h"
#include "game/core/script/operators.h"
#include "game/core/script/skill_task_context.h"
#include "ui/hud/script/hud_elements.h"
#include "ui/hud/shop_widgets.h"

// The variables that only scripts on the client have. Those that are computed are so anew at every read.
namespace Vornholt::UI {

namespace Core = Game::Core;
using Common::SkeletonPointType;
using Core::Asker;
using Core::Computed;
using Core::GenericVariableSpecification;
using Core::Variable;
using Core::VariableContext;
using Engine::Extends;
using Engine::Register;
using Engine::Registered;
using Game::Client::ClientMapObject;
using Game::Client::ClientMapService;
using Game::Client::ControlType;

namespace {

using MapObject = std::shared_ptr<ClientMapObject>;

const Register<GenericVariableSpecification<ClientMapObject>> mapObject("ClientMapObjectVariableSpecification");
const Register<GenericVariableSpecification<ControlType>> controlType("ControlTypeVariableSpecification");

constexpr Core::CalculationRow<bool, ControlType> controlTypeComparisonRows[] = {
    {"Equal", [](ControlType left, ControlType right) { return left == right; }},
    {"Unequal", [](ControlType left, ControlType right) { return left != right; }},
};
const Register<Core::Operator<controlTypeComparisonRows>> controlTypeComparison("ControlTypeComparisionSpecification");

/// The oldest map object of that name, or none.
struct ClientMapObjectSearchSpecification final : GenericVariableSpecification<ClientMapObject> {
    std::string InstanceName;

    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // The cast to a reference throws if the map service is not the client's, and does so when
        // the container is made, not at a later read.
        const auto& objects = dynamic_cast<ClientMapService&>(asker.Context.MapService()).MapObjects();
        // The list is captured by reference, so objects added after the container was made are
        // found too. The map service has to outlive the container for that.
        return Computed<MapObject>([this, &objects] {
            const auto found = std::ranges::find(objects, InstanceName, &ClientMapObject::Name);
            return found == objects.end() ? nullptr : *found;
        });
    }

    static void Fields(auto&& f) {
        f(Extends<ClientMapObjectSearchSpecification, GenericVariableSpecification<ClientMapObject>>);
        f(Member<&ClientMapObjectSearchSpecification::InstanceName>);
    }
};

/// Where an object or a point of its skeleton is, or where that looks. Writing the position moves the object.
struct ClientMapObjectVector3ConverterSpecification final : GenericVariableSpecification<Vector3> {
    CLASS_ENUM(Kind, int32_t, Position, Forward);

    Kind Type = Kind::Position;
    Variable<ClientMapObject> SourceVariableSpecification;
    Variable<SkeletonPointType> SourceSkeletonVariable;

    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // Both variables are optional, so each may be missing below and is tested before it is
        // read.
        const auto source = Core::BindOptional(SourceVariableSpecification, asker);
        const auto point = Core::BindOptional(SourceSkeletonVariable, asker);
        const auto read = [this, source, point] {
            // The shared pointer keeps the object alive while `place`, a plain pointer, is in use.
            const MapObject object = source ? source->Variable() : nullptr;
            const SceneObject* place = object ? object->UnitObject() : nullptr;
            // For a modifiable object the effect parent replaces the unit's own object, also when
            // no skeleton point is given: None is asked for then. An object that is not modifiable
            // ignores the point.
            if (place && object->AsModifiable()) {
                place = object->AsModifiable()->GetEffectParent(point ? point->Variable() : SkeletonPointType::None);
            }
            // Without a place the result is the default direction here and the origin below, so a
            // script cannot tell a missing object from one that stands at zero.
            if (Type == Kind::Forward) return place ? place->Forward() : Vector3::Forward;
            return place ? place->Position() : Vector3::Zero;
        };
        const auto write = [this, source](const Vector3& position) {
            // A direction can only be read. This is refused before the source is looked at, so it
            // throws even when there is no object.
            if (Type != Kind::Position) throw Core::NotSupportedError();
            // A position written while there is no object is dropped without an error.
            if (const MapObject object = source ? source->Variable() : nullptr) object->SetPosition(position);
        };
        return Computed<Vector3>(read, write);
    }

    static void Fields(auto&& f) {
        using S = ClientMapObjectVector3ConverterSpecification;
        f(Extends<S, GenericVariableSpecification<Vector3>>);
        f(Member<&S::Type>);
        f(Member<&S::SourceVariableSpecification>);
        f(Member<&S::SourceSkeletonVariable>);
    }
};

/// Whether the player steers by touch. Writing false chooses the joystick.
struct ClientSettingsBoolSpecification final : GenericVariableSpecification<bool> {
    CLASS_ENUM(Kind, int32_t, ControlTypeIsTouch);

    Kind Type = Kind::ControlTypeIsTouch;

    Container CreateContainer(const Asker&, VariableContext) const override {
        // Type is not consulted, as the enum has a single value; a second one would need a case in
        // both functions.
        return Computed<bool>(
            [] { return CachedPrefs::Controls::ControlType() == ControlType::Touch; },
            [](bool isTouch) {
                // Changes the player's own preference, not a copy for the script: ResearchList
                // reads the same one each frame and moves its list accordingly.
                CachedPrefs::Controls::ControlType.Set(isTouch ? ControlType::Touch : ControlType::Thumb);
            });
    }

    static void Fields(auto&& f) {
        f(Extends<ClientSettingsBoolSpecification, GenericVariableSpecification<bool>>);
        f(Member<&ClientSettingsBoolSpecification::Type>);
    }
};

/// A scene object by its name, among the children of a parent or in all scenes; or the row of an item in the shop.
struct WorldObjectSearchSpecification final : GenericVariableSpecification<SceneObject> {
    CLASS_ENUM(Method, int32_t, ByName, ByItemId);

    Variable<SceneObject> Parent;
    Method SearchMethod = Method::ByName;
    std::string SearchParameter;

    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // The parent variable is bound once, but its value is taken at every read, so the search
        // follows when the variable comes to hold another object.
        return Computed<Ref<SceneObject>>([this, parent = Core::BindOptional(Parent, asker)] {
            return Ref<SceneObject>(Search(parent ? parent->Variable().Get() : nullptr));
        });
    }

    // A null parent widens the search by name to all scenes. The search by item id has no such
    // meaning for it and requires a parent.
    SceneObject* Search(const SceneObject* parent) const {
        if (SearchMethod == Method::ByName)
            return parent ? parent->FindChild(SearchParameter) : SceneObject::Find(SearchParameter);
        // Goes through the rows below the parent and returns the object of the first one with the
        // wanted id.
        for (const auto* row : Engine::Require(parent).GetComponentsInChildren<ItemListItem>()) {
            const auto& item = row->ItemData();
            // A row may have no item yet, or an item without a specification; both are passed over
            // before the id is read.
            if (item && item->ItemSpecification && item->ItemSpecification->Id == SearchParameter) return row->Object();
        }
        return nullptr;
    }

    static void Fields(auto&& f) {
        f(Extends<WorldObjectSearchSpecification, GenericVariableSpecification<SceneObject>>);
        f(Member<&WorldObjectSearchSpecification::Parent>);
        f(Member<&WorldObjectSearchSpecification::SearchMethod>);
        f(Member<&WorldObjectSearchSpecification::SearchParameter>);
    }
};

/// The scene object of a part of the HUD, or none.
struct GameUiWorldObjectConverterSpecification final : GenericVariableSpecification<SceneObject> {
    HudElementType GameUIElement = HudElementType::None;

    Container CreateContainer(const Asker&, VariableContext) const override {
        // Looked up at each read, so a script that asked too early for a part of the HUD can get
        // it later through the same container.
        return Computed<Ref<SceneObject>>([this] { return Ref<SceneObject>(FindHudElement(GameUIElement)); });
    }

    static void Fields(auto&& f) {
        f(Extends<GameUiWorldObjectConverterSpecification, GenericVariableSpecification<SceneObject>>);
        f(Member<&GameUiWorldObjectConverterSpecification::GameUIElement>);
    }
};

static_assert(Registered<ClientMapObjectSearchSpecification, ClientMapObjectVector3ConverterSpecification,
                         ClientSettingsBoolSpecification, WorldObjectSearchSpecification,
                         GameUiWorldObjectConverterSpecification>);

}  // namespace

}  // namespace Vornholt::UI
