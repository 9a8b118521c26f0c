/*
 * Explains an owned artifact, or what a forging row can yield. UICoreInfoPopup fills itself from
 * the artifact, and its buttons lead on to the wearer's cores, to selling or to levelling up.
 * UICoreCreateInfoPopup reads a table row and shows ranges and a condition instead of fixed
 * values. Both show a set through UICoreSetUnit, which takes either a set ID or ready texts.
 */
#include "game/ui/common/info/CoreInfoPopups.h"

#include "engine/core/Text.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Locks.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/OptionRows.h"

void UICoreSetUnit::ShowSet(int setId)
{
	const GameInfo& info = GameInfo::Instance();
	const ArtifactsSetRow* set = info.GameTable->FindArtifactsSet(setId);
	// UICoreInfoPopup relies on this to hide the unit: it passes -1 for a part that has no set.
	if (!set)
		return SetActive(false);
	Show(GetArtifactSetTypeSprName(static_cast<eArtifactSetType>(setId)),
		Text(set->Name) + " " + Text("ArtifactsSetNeedCount", set->SetReqCnt), info.Texts.GetText_ArtifactsSetDesc(*set));
}

void UICoreSetUnit::Show(std::string_view sprite, std::string_view name, std::string_view description)
{
	SetActive(true);
	kSetOptSpr->SetSprite(sprite);
	kSetOptNameLabel->SetText(name);
	kSetOptDescLabel->SetText(description);
}

// An owned artifact ---------------------------------------------------------------------------------------------------

/// Not in Renewal: by then another popup may lie above this one, and would count as the screen below.
void UICoreInfoPopup::InitComponent() { SetActive(kBottomGrid, OffersUse(*this)); }

void UICoreInfoPopup::Renewal()
{
	const ArtifactData& core = *_artifactData;
	// Without its table row the artifact has no part or name to show, so the fields stay as they
	// were.
	if (!core.TableData)
		return;
	kItemSlot->UpdateSlot_Artifact(0, core.TableData->Parts, _artifactData);
	kItemSlot->SetEquipCharacterIcon(core);
	kItemSlot->SetButtonEnable(false);
	kTitleLabel->SetText(GetArtifactName(GameInfo::Instance(), *core.TableData));
	kRareUnit->UpdateSlot(core.Grade, 0, true);
	ShowRarity(*kRareSpr, *kRareLabel, static_cast<eRarityType>(core.Rarity));
	kEquipObj->SetActive(core.EquipUnitUID > 0);
	// An artifact without a main option shows a default one.
	ShowOption(*kMainOpt, core.MainOpt.value_or(ArtifactOptData()));
	ShowOptions(kSubOpt, core.SubOptList);
	// The first cores that a coach finds have room for it.
	SetActive(kAboutLabel, core.SubOptList.empty() && !IsModule(core.TableData->Parts));
	// Only the parts that come before Ring in the enum show a set.
	kSetUnit->ShowSet(core.TableData->Parts < eArtifactType::Ring ? core.TableData->SetID : -1);

	kEquipBtn->SetActive(core.EquipUnitUID > 0);
	// EquipUnitUID is 0 while nobody wears the artifact, so this button and the one above exclude
	// each other. Both are hidden when no unit is found to wear it.
	kWearBtn->SetActive(core.EquipUnitUID == 0 && FindUnitToWear(GameInfo::Instance(), core));
	kUnEquipCampaignUnit->SetUnit(static_cast<int>(eAccountOptionType::AODn_Equip_UnEquipPrice), 0);
	kLevelUpCampaignUnit->SetUnit(static_cast<int>(eAccountOptionType::AODn_Equip_LvUpCost), 0);
	// Comes after the buttons are switched, so that the grid lays out the ones now shown.
	kBottomGrid->Reposition();
}

static void ShowOn(const UnitRef& unit, const ArtifactRef& core)
{
	// A unit that is not found opens nothing, even though the popup that asked has already closed.
	if (!unit || !unit->TableData)
		return;
	const eArtifactType part = core->TableData ? core->TableData->Parts : eArtifactType::NONE;
	// The references are captured by value, so the setup does not depend on the caller's still
	// being there.
	FManager::Instance().ShowUI<UIEquipmentDetailPopup>([=](UIEquipmentDetailPopup& popup) { popup.SetData(unit, part, core); });
}

/// Whoever has made it for somebody comes back to him.
void ShowToWear(const ArtifactRef& core)
{
	const GameInfo& info = GameInfo::Instance();
	const auto* cores = FManager::Instance().GetActiveUI<UIEquipmentDetailPopup>();
	const UnitRef wearer = cores ? cores->Wearer() : nullptr;
	// The unit whose cores are open is kept only if the plan is PutOn. With any other step, or
	// with no such popup open, FindUnitToWear chooses.
	const bool isFree = wearer && PlanEquip(info, *wearer, *core).step == EquipPlan::PutOn;
	ShowOn(isFree ? wearer : FindUnitToWear(info, *core), core);
}

void UICoreInfoPopup::OnClick_EquipBtn()
{
	// The artifact is still read after closing, so CloseUI must leave _artifactData alone.
	CloseUI();
	ShowOn(GameInfo::Instance().GetUnitData(_artifactData->EquipUnitUID), _artifactData);
}

void UICoreInfoPopup::OnClick_WearBtn()
{
	CloseUI();
	ShowToWear(_artifactData);
}

void UICoreInfoPopup::OnClick_SellBtn()
{
	// Nothing opens unless the lock check passes. This popup stays open beneath the question and
	// hands it the callback from CloseAfterSale.
	if (IsCheckArtifactSellLockState(GameInfo::Instance(), _artifactData->LockState()))
		Manager().ShowUI<UISellConfirmPopup>([core = _artifactData, sold = CloseAfterSale(*this)](
												 UISellConfirmPopup& popup) { popup.SetData_Artifact({ core }, sold); });
}

/// Whoever has levelled it finds it here again, to wear it.
void UICoreInfoPopup::OnClick_LevelUpBtn() { UICoreLevelUpPopup::Open(_artifactData); }

// An artifact still to be made ----------------------------------------------------------------------------------------

void UICoreCreateInfoPopup::Renewal()
{
	const ArtifactsCreateRow& row = *_artifactsCreateData;
	kItemSlot->UpdateSlot(0, eREWARDTYPE::ARTIFACTCREATE, row.PTID, row.CondiValue);
	kItemSlot->SetButtonEnable(false);
	kTitleLabel->SetText(Text(row.Name));
	// A grade of 1/3 reads 1 ~ 3.
	kGradeLabel->SetText(Replace(row.Grade.Str(), "/", " ~ "));

	// One number or a range: 2/4 gives 2 as the lowest and 4 as the highest and shows kRangeObj,
	// while 3 gives 3 for both and hides it.
	const std::vector<std::string_view> rarities = Split(row.Rarity, '/');
	const auto rarityOf = [](std::string_view text) {
		int number = 0;
		// Text that is not a number counts as rarity 0.
		return static_cast<eRarityType>(TryParseInt(text, number) ? number : 0);
	};
	kRangeObj->SetActive(rarities.size() > 1);
	if (!rarities.empty())
	{
		ShowRarity(*kMinRareSpr, *kMinRareLabel, rarityOf(rarities.front()));
		ShowRarity(*kMaxRareSpr, *kMaxRareLabel, rarityOf(rarities.back()));
	}
	ShowCondition(row);
}

static std::string_view RandomSetKey(eArtifactType part)
{
	using enum eArtifactType;
	// Accessories and the parts from Weapon to Boots have different texts. A part in neither group
	// gives an empty key.
	if (part == Ring || part == Pendant || part == AccessoryALL)
		return "Popup_Module_Random_Txt";
	return (part >= Weapon && part <= Boots) || part == ArtifactALL ? "Popup_ArtifactSet_Random_Txt" : "";
}

void UICoreCreateInfoPopup::ShowCondition(const ArtifactsCreateRow& row)
{
	// Both are hidden first, as each way out below shows one of them at most.
	Hide(kSetUnit, kNoSetLabel);
	// CondiValue depends on the condition: a set ID here, a group number for Group and a SlotID
	// for Tribe.
	if (row.CondiType == eArtifactsCondiType::SetID)
		return kSetUnit->ShowSet(row.CondiValue);
	if (row.CondiType == eArtifactsCondiType::Group)
		return ShowText(kNoSetLabel, Text(Format("Popup_ArtifactSet_Group_{0}", row.CondiValue)));
	// Any other condition says nothing about the set, so the text depends on the part alone.
	if (row.CondiType != eArtifactsCondiType::Tribe)
		return ShowText(kNoSetLabel, Text(RandomSetKey(row.PartsType)));
	// The forge's MODULE row for this slot supplies the name and the text. Without one, both units
	// stay hidden.
	const ForgeCreateRow* weekday = GameInfo::Instance().GameClientTable->FindForgeCreate(
		[&](const ForgeCreateRow& each) { return each.TapType == eForgeType::MODULE && each.SlotID == row.CondiValue; });
	if (weekday)
		kSetUnit->Show(GetUnitDispositionSprName_ItemSlot(row.CondiValue), Text(weekday->Name), Text(weekday->Desc));
}
