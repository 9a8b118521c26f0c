/*
 * Shows one weapon of the book with its stats, two skills and a model, either the weapon alone or
 * its owner holding it. Renewal fills texts and pictures each time and calls ShowModel when it
 * runs from the start, which the arrows, the toggle and ReEnable all ask for. _selSkillID carries
 * the player's choice of skill through a plain renewal. Two stages are used, one for weapons and
 * one for units; WaitShowCheck sets up both and CloseUI clears both.
 */
#include "game/ui/book/BookDetailPopups.h"

#include "game/rules/Pictures.h"
#include "game/ui/book/UIBookPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/MaskTextureData.h"
#include "game/ui/common/widgets/Taps.h"

static WeaponPrefabManager& WeaponStage() { return WeaponPrefabManager::Instance(); }

TaskHandle UIBookWeaponDetailPopup::Open(int weaponId, std::vector<const UnitWeaponRow*> weapons)
{
	const UnitWeaponRow* weapon = GameInfo::Instance().GameTable->FindUnitWeapon(weaponId);
	if (!weapon)
		return {};
	return FManager::Instance().ShowUI<UIBookWeaponDetailPopup>(
		[weapon, weapons = std::move(weapons)](UIBookWeaponDetailPopup& popup) { popup.SetData(*weapon, weapons); });
}

void UIBookWeaponDetailPopup::OnAwake()
{
	// The new state is not taken from the argument: ShowModel asks the toggle itself during the
	// renewal.
	OnToggleTap(*kWeaponSwitchToggle, [this](bool) {
		RenewalFromStart();
		return true;
	});
	// The skill ids are read when the slot is tapped, so callbacks set once stay right after the
	// arrows have turned to another weapon.
	kBeforeSkillSlot->SetCallBack([this](UISkillSlot&) { SelectSkill(_pages.Shown().SkillSlot); });
	kAfterSkillSlot->SetCallBack([this](UISkillSlot&) { SelectSkill(_pages.Shown().SkillID); });
}

Task UIBookWeaponDetailPopup::WaitShowCheck()
{
	UnitStage().Init(*kLobbyUnit);
	WeaponStage().Init(*kWeaponPrefab);
	co_return;
}

void UIBookWeaponDetailPopup::ReEnable()
{
	FComponent::ReEnable();
	UnitStage().ReEnableUnit(*kLobbyUnit);
	// Sets the model up again and also returns the skill selection to SkillID.
	RenewalFromStart();
}

void UIBookWeaponDetailPopup::CloseUI()
{
	// The weapon goes before the assets it is built from, and the base class closes the popup
	// last.
	WeaponStage().DestroyWeapon();
	WeaponStage().ReleaseAllAssets();
	UnitStage().DestroyUnit(*kLobbyUnit);
	FComponent::CloseUI();
}

void UIBookWeaponDetailPopup::Renewal()
{
	const UnitWeaponRow& weapon = _pages.Shown();
	// May be null. Then the name stays empty and ShowModel shows the weapon alone.
	const UnitRow* owner = GameInfo::Instance().GameTable->FindUnit(weapon.UnitID);
	kUnitNameLabel->SetText(owner ? Format("{0} {1}", Text(owner->Name), Text("Book_WeaponCharTitle")) : "");
	ShowMasked(*kUnitIconTex, GetUnitIconTexture(owner), "Mask_Pause_Dia");
	kWeaponNameLabel->SetText(Text(weapon.Name));
	ShowTexture(kWeaponInfoTex, GetWeaponTexture(weapon.LargeIcon));
	kWeaponFrameSpr->SetSprite(Format("Weaponfrm_{0}_m", static_cast<int>(weapon.Rarity)));
	kWeaponEffectStatsUnit->UpdateAddStatsUnit(weapon.OptType, weapon.OptValue);
	kBeforeSkillSlot->UpdateSlot_SkillID(weapon.SkillSlot);
	kAfterSkillSlot->UpdateSlot_SkillID(weapon.SkillID);
	kArrowLeft->SetActive(_pages.Count() > 1);
	kArrowRight->SetActive(_pages.Count() > 1);
	// With SkillSlot 11 and SkillID 12, a fresh start selects 12; if the player then taps the
	// first slot, 11 stays selected through a plain renewal.
	SelectSkill(IsFromStart() ? weapon.SkillID : _selSkillID);
	if (!IsFromStart())
		return;
	std::erase(GameInfo::Notes().NewBookWeaponList, weapon.ID); // also what was reached by the arrows
	ShowModel(weapon, owner);
}

void UIBookWeaponDetailPopup::SelectSkill(int skillId)
{
	_selSkillID = skillId;
	const GameInfo& info = GameInfo::Instance();
	const UnitSkillRow* skill = info.GameTable->FindUnitSkill(skillId);
	kBeforeSkillSlot->SetSelect(skillId == _pages.Shown().SkillSlot);
	// Tested against SkillSlot again, not SkillID, so exactly one slot is marked even if both ids
	// are equal; then it is the first.
	kAfterSkillSlot->SetSelect(skillId != _pages.Shown().SkillSlot);
	kWeaponSkillNameLabel->SetText(skill ? Text(skill->Name) : "");
	kWeaponSkillDescLabel->SetText(skill ? info.Texts.GetText_UnitSkillDesc(*skill) : "");
}

void UIBookWeaponDetailPopup::ShowModel(const UnitWeaponRow& weapon, const UnitRow* owner)
{
	// Without an owner nobody can hold the weapon, so the toggle has no say.
	const bool isAlone = !owner || kWeaponSwitchToggle->State() == FToggle::ON;
	kWeaponPrefab->SetActive(isAlone);
	kLobbyUnit->SetActive(!isAlone);
	Owner().FindChild("Shadow")->SetActive(!isAlone); // a weapon hangs in the air
	if (isAlone)
	{
		WeaponStage().InitWeaponPrefab(weapon);
		WeaponStage().RefreshController();
		return;
	}
	const BattleConfig& config = GameInfo::Instance().BattleConfig;
	UnitStage().RefreshController();
	UnitStage().InitLobbyUnit(
		*kLobbyUnit, *owner, { .weaponTID = weapon.ID, .awakeAnim = config.LobbyWeaponChangeAni, .light = LightStatus::Weapon });
	// Follows InitLobbyUnit, which sets up the unit that these animations play on.
	UnitStage().ChangeUnitAnimation(config.LobbyWeaponChangeAni, config.LobbyWeaponIdleAni);
}

void UIBookWeaponDetailPopup::OnClick_Turn(int step)
{
	_pages.Turn(step);
	RenewalFromStart();
}
