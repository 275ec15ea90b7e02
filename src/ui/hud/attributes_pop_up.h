#pragma once

#include "ui/hud/hud_names.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::UI {

class ListView;

/// Lists the attributes of the player's tank beside those of its record; on the object "AttributesPopUp". It is filled
/// when it opens, and does not follow later changes.
class AttributesPopUp final : public SimplePopUp {
public:
    Ref<Engine::Image> TankIcon;
    Ref<Engine::Text> TankName, RoleName, DamageValue, ArmorValue, DriveSpeedValue;
    Ref<ListView> Attributes1, Attributes2;  // the two columns

    static AttributesPopUp& Current();

    void Show() override;
    void OnCloseClicked();

    static void Fields(auto&& f) {
        f(Extends<AttributesPopUp, SimplePopUp>);
        f(Member<&AttributesPopUp::TankIcon>);
        f(Member<&AttributesPopUp::TankName>);
        f(Member<&AttributesPopUp::RoleName>);
        f(Member<&AttributesPopUp::DamageValue>);
        f(Member<&AttributesPopUp::ArmorValue>);
        f(Member<&AttributesPopUp::DriveSpeedValue>);
        f(Member<&AttributesPopUp::Attributes1>);
        f(Member<&AttributesPopUp::Attributes2>);
    }

private:
    void Fill(const ClientTank& tank) const;
};

}  // namespace Vornholt::UI
