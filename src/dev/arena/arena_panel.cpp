/*
 * Carries out what the arena's controls ask for. The operations table ties names to the panel's
 * methods, which take their arguments as text and pass them on to the driver, tank or camera. The
 * button reports by itself, with heldSince_ linking its pointer events to the charge drawn in
 * OnFrame.
 */
#include "dev/arena/arena_panel.h"

#include <algorithm>
#include <charconv>

#include "dev/arena/arena_driver.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"

namespace Dev {

using namespace Engine;

namespace {

const Register<ArenaPanel> registeredPanel;
const Register<ArenaButton> registeredButton;

const AnimationOperation operations[] = {
    {"ChangeTank", &ArenaPanel::ChangeTank},
    {"Upgrade", &ArenaPanel::Upgrade},
    {"SetDistance", &ArenaPanel::SetDistance},
    {"Follow", &ArenaPanel::Follow},
    {"Click", &ArenaPanel::Click},
};

constexpr float secondsToCharge = 1;

}  // namespace

void ArenaPanel::ChangeTank(const std::string& number) {
    Click();
    size_t index = 0;
    // Counts from 0, unlike the number keys. Text that is no number leaves 0, the first tank; an
    // index beyond the list is ignored by the driver.
    std::from_chars(number.data(), number.data() + number.size(), index);
    Player->GetComponent<ArenaDriver>()->ChangeTank(index);
}

void ArenaPanel::Upgrade() {
    Click();
    Player->GetComponent<ArenaDriver>()->Upgrade();
    // Read after the upgrade, so it includes the new level. With no level left the same speed is
    // shown again.
    const float speed = Player->GetComponent<ArenaTank>()->Unit().DriveSpeed();
    Report->SetContent(Format("Now it drives <b>{0:0.0} m/s</b>", speed));
}

void ArenaPanel::SetDistance(const std::string& metres) {
    float& away = Camera->GetComponent<ArenaCamera>()->Away;
    // Written straight into the camera's field; text that cannot be read leaves the distance as it
    // was.
    std::from_chars(metres.data(), metres.data() + metres.size(), away);
}

void ArenaPanel::Follow(const std::string& follows) {
    Click();
    // Only the exact text "True" enables the camera; anything else stops it where it is.
    Camera->GetComponent<ArenaCamera>()->SetEnabled(follows == "True");
}

void ArenaPanel::Click() { Object()->GetComponent<AudioSource>()->Play(); }

/// As large as on a screen of 1280 x 720.
void ArenaPanel::OnFrame() {
    // The smaller ratio wins, so that the panel fits both ways: 2400 x 1080 gives 1.875 and 1.5,
    // hence 1.5.
    const float scale = std::min(float(Screen::Width) / 1280, float(Screen::Height) / 720);
    Object()->GetComponent<Canvas>()->SetScaleFactor(scale);
}

void ArenaButton::OnPointerDown(PointerEvent&) { heldSince_ = Time::GameTime(); }

void ArenaButton::OnPointerUp(PointerEvent& event) {
    Discharge();
    Report->SetContent(event.Dragging ? "Let go" : "Pressed");
}

void ArenaButton::OnDrag(PointerEvent& event) {
    // A drag ends the hold, so OnFrame stops charging and does not overwrite the report.
    Discharge();
    const Vector2 way = event.Position - event.PressPosition;
    Report->SetContent(Format("Dragged by <b>{0:0}, {1:0}</b>", way.X, way.Y));
}

void ArenaButton::Discharge() {
    heldSince_ = -1;
    Charge->SetFillAmount(0);
}

void ArenaButton::OnFrame() {
    if (heldSince_ < 0) return;
    const float held = Time::GameTime() - heldSince_;
    Charge->SetFillAmount(held / secondsToCharge);
    // From a full second on, the report is renewed in each frame until the button is released or
    // dragged.
    if (held >= secondsToCharge) Report->SetContent(Format("Held for <b>{0:0.0} s</b>", held));
}

}  // namespace Dev
