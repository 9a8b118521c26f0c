/*
 * Fills the rows for artifact sockets, sub options and attribute stats. Rows are filled again and
 * again, so each UpdateSlot also resets the marks that an earlier use may have left; callers set a
 * selection, lock, notice or effect after it, not before. The attribute row lays out its pips
 * there too, and SetEffect relies on the width and place they were given.
 */
#include "game/ui/slots/CoreSlots.h"

#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Locks.h"
#include "game/rules/Pictures.h"
#include "game/screens/UIEffects.h"
#include "game/ui/common/widgets/Fill.h"

static std::string GetPartName(eArtifactType part)
{
	static constexpr const char* kKeys[] = { "Artifact_PowerAlphaIcon", "Artifact_HealthAlphaIcon", "Artifact_ShieldAlphaIcon",
		"Artifact_PowerBetaIcon", "Artifact_HealthBetaIcon", "Artifact_ShieldBetaIcon", "Artifact_ModuleAlphaIcon",
		"Artifact_ModuleBetaIcon" };
	// The names start at part 1. Part 0 wraps round to the largest size_t and part 9 gives 8, so
	// both fail the bound and yield an empty name.
	const size_t place = static_cast<size_t>(part) - 1;
	return place < std::size(kKeys) ? Text(kKeys[place]) : "";
}

void UICoreListSlot::UpdateSlot(int index, eArtifactType part, int64_t artifactUID, Callback callback)
{
	const GameInfo& info = GameInfo::Instance();
	Index = index;
	ArtifactSlotType = part;
	Artifact = info.GetArtifactData(artifactUID);
	_callback = std::move(callback);

	Hide(kRaritySpr, kIconTex, kLevelLabel, kTypeSpr, kRareUnit, kSelectObj, kLockObj, kNoticeObj);
	// Written even though kLockObj is hidden here, so that SetLock only has to switch it on. A
	// negative result shows as 0.
	kLockLabel->SetText(std::to_string(std::max(IsCheckArtifactSlotLock(info, 0, part), 0)));
	// An artifact without its table row is drawn as an empty socket, though Artifact still holds
	// it.
	const bool isFilled = Artifact && Artifact->TableData;
	ShowSprite(kPartIconSpr, isFilled ? "" : GetCorePartsSprName(part));
	ShowText(kPartLabel, isFilled ? "" : GetPartName(part));
	if (isFilled)
		ShowArtifact(*Artifact);
}

void UICoreListSlot::ShowArtifact(const ArtifactData& core)
{
	const ArtifactsRow& row = *core.TableData;
	ShowSprite(kRaritySpr, Format("Corefrm_{0}", std::clamp(core.Rarity, 1, static_cast<int>(eRarityType::Rarity_Boss))));
	ShowTexture(kIconTex, GetArtifactsIconTexture(row.Icon));
	ShowText(kLevelLabel, core.Level > 0 ? std::to_string(core.Level) : "");
	// Parts past Boots show their disposition, the others their set. With neither, kTypeSpr stays
	// as UpdateSlot left it, hidden.
	const bool isAccessory = row.Parts > eArtifactType::Boots;
	if (isAccessory && row.Disposition != eUnitDispositionType::NONE)
		ShowSprite(kTypeSpr, GetUnitDispositionSprName_ItemSlot(static_cast<int>(row.Disposition)));
	else if (!isAccessory && row.SetID > 0)
		ShowSprite(kTypeSpr, GetArtifactSetTypeSprName(static_cast<eArtifactSetType>(row.SetID)));
	kRareUnit->SetActive(true);
	kRareUnit->UpdateSlot_Small(core.Grade, 0, false);
}

void UICoreSubOptionSlot::UpdateSlot(int index, const ArtifactOptData* data)
{
	const bool isOpen = data && data->OptType != eArtifactsOptType::NONE;
	ShowText(kNameLabel, isOpen ? Text(EnumText(data->OptType)) : "");
	ShowText(kValueLabel, isOpen ? GetArtifactOptValueStr(data) : "");
	kLockObj->SetActive(!isOpen);
	if (!isOpen)
		kLockLabel->SetText(
			Text("Artifact_LevelUp_SubOpenDesc", ValueAt(GameInfo::Instance().GameConfig.ArtifactsSubOptAddLevel, index)));
	kOpenEffect->SetActive(false);
}

void UICoreSubOptionSlot::ShowOpenEffect() { TweenerPlay(*kOpenEffect); }

void UIAttributeStatSlot::UpdateSlot(
	eUnitAttributeType attrType, eAttributeOptSlot optType, int level, int maxLevel, int limitLevel, OnClickSlotCallBack callback)
{
	_attrType = attrType;
	_optType = optType;
	_level = level;
	_maxLevel = std::max(maxLevel, 0);
	_callBack = std::move(callback);
	Owner().Find<Widget>()->SetTouchable(_callBack != nullptr);

	// The pips share the width of the track that holds their grid.
	const float step =
		static_cast<float>(kLevelSprGrid->Owner().Parent()->Find<Widget>()->Width()) / static_cast<float>(std::max(maxLevel, 1));
	const std::string lit = GetAttributeGaugeSprName(static_cast<int>(attrType));
	GrowRows(kLevelUpSprList, static_cast<size_t>(_maxLevel), [&](Sprite& pip, size_t place) {
		const int i = static_cast<int>(place);
		// At level 2 with a limit of 4 and 6 pips, the first two are full, the next two faint, and
		// the last two show the background at half strength.
		const bool isOpen = i < limitLevel;
		pip.SetSprite(isOpen ? lit : "gaugeBg_GreatHallStatus");
		pip.SetAlpha(!isOpen ? 0.5f : i < level ? 1 : 0.2f); // whoever hasn't begun must not think that he has
		// The 3 is the gap: a track of 200 with 8 levels gives steps of 25 and pips 22 wide.
		pip.SetWidth(static_cast<int>(step) - 3);
	});
	kLevelSprGrid->cell.x = step;
	kLevelSprGrid->Reposition();

	kAttriLabel->SetText(Text(EnumText(optType)));
	ShowSprite(kIconSpr, GetAttributeOptSlotSprName(optType));
	SetSelect(false);
	SetEffect(false);
}

void UIAttributeStatSlot::SetEffect(bool isOn)
{
	const Object* pip = isOn ? GetNextLevelTransform() : nullptr;
	ShowSprite(kEffectSpr, pip ? GetAttributeGaugeSprName(static_cast<int>(_attrType)) + "EFF" : "");
	if (!pip)
		return;
	kEffectSpr->SetWidth(pip->Find<Widget>()->Width() + 4);
	kEffectSpr->Owner().SetPosition(pip->Position());
}

Object* UIAttributeStatSlot::GetNextLevelTransform() const
{
	// The level reached is also the index of the next pip: level 2 of 6 gives the third pip, level
	// 6 gives null.
	return _level >= 0 && _level < _maxLevel ? &kLevelUpSprList[static_cast<size_t>(_level)]->Owner() : nullptr;
}
