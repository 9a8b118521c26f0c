/// The square icon of any reward or owned thing. Template: Slot/ItemListSlot, 96 x 96.
///
///     slot.UpdateSlot_RewardData(i, reward);      // a tap explains the reward
///     slot.SetSelect(true);                       // marks and callbacks come after the fill, which clears them
///     slot.SetCallBack([this](UIItemListSlot& tapped) { Select(tapped.Index); });
#pragma once

#include "game/screens/Widgets.h"
#include "game/state/ArtifactData.h"
#include "game/state/RewardData.h"
#include "game/state/SelectionData.h"
#include "game/ui/common/UIRareUnit.h"
#include "game/ui/slots/HoldableSlot.h"
#include "schema/ScreenEnums.h"

#include <optional>

class UIItemListSlot : public HoldableSlot
{
	FIELDS(UIItemListSlot, kIconTex, kIconSpr, kFrmSpr, kBGSpr, kCharBGSpr, kRareUnit, kLvBG, kLvLabel, kTypeSpr, kDispositionSpr,
		kSkillIconBG, kSkillIconTex, kWeaponUnitIconTex, kCoreTypeSpr, kEquipUnitIconTex, kCountBG, kCountLabel, kDisSpr, kSelSpr,
		kWarningObj, kImpossibleObj, kNumberObj, kNumberLabel, kNewSpr, kLockSpr, kNotHaveObj)
	OPERATIONS(UIItemListSlot, OnClick_ItemSlot)

public:
	using Callback = std::function<void(UIItemListSlot&)>;

	int Index = 0;
	ArtifactRef Artifact; // the last artifact that it showed

	/// Empties the slot.
	void Init();
	/// `uid` names an owned unit or artifact. What has no table row stays empty.
	void UpdateSlot(int index, eREWARDTYPE type, int rewardIndex, int value, int64_t uid = 0);
	void UpdateSlot_RewardData(int index, const RewardData& data)
	{
		UpdateSlot(index, data.Type, data.Index, data.Value, data.UID);
	}
	void UpdateSlot_RandomTable(int index, const RandomRow& row);
	void UpdateSlot_MaterialItem(int index, const MaterialSlotData& data);
	/// With its drop rate, or else its range of amounts.
	void UpdateSlot_RewardInfo(int index, const RewardInfoData& line, bool isShowRate);
	/// "owned/needed", red if short.
	void UpdateSlot_NeedCount(int itemTableID, int needCount);
	/// Experience or gold, and a tap says whose.
	void UpdateSlot_FixSprite(eSpriteIcon type, std::string_view countText, int expRarity);
	/// A box with an icon of its own; any other reward as usual.
	void UpdateSlot_RewardBox(eREWARDTYPE type, int rewardIndex, int value, int rarity, std::string_view iconName);
	/// Null shows the empty socket of that part.
	void UpdateSlot_Artifact(int index, eArtifactType part, ArtifactRef data);

	void SetCounter(bool isActive, std::string_view text = {});
	void SetNumber(bool isActive, int num = 0);
	void SetSelect(bool isOn) { kSelSpr->SetActive(isOn); }
	void SetDisable(bool isOn) { kDisSpr->SetActive(isOn); }
	void SetWarning(bool isOn) { kWarningObj->SetActive(isOn); }
	void SetImpossible(bool isOn) { kImpossibleObj->SetActive(isOn); }
	void SetNew(bool isOn) { kNewSpr->SetActive(isOn); }
	void SetLock(bool isOn) { kLockSpr->SetActive(isOn); }
	void SetNotHave(bool isOn) { kNotHaveObj->SetActive(isOn); }
	/// The face of whoever wears it.
	void SetEquipCharacterIcon(const ArtifactData& data);

	/// In place of the reward's information popup.
	void SetCallBack(Callback callback);
	void SetPressCallBack(Callback callback);
	void SetButtonEnable(bool isEnabled) { _btnEnable = isEnabled; }
	/// Not during the tutorial.
	void OpenItemInfoPopup();

private:
	void OnClick_ItemSlot();
	/// False if the slot is to show no count.
	bool Draw(const RewardData& reward);
	void DrawPlain(std::string_view sprite);
	void DrawRewardIcon(std::string_view name, int rarity = 0);
	void DrawUnit(const RewardData& reward);
	void DrawPiece(int pieceId);
	void DrawArtifact(const RewardData& reward);
	void DrawArtifactCreate(int productId);
	void DrawWeapon(int weaponId);
	void DrawSocket(std::string_view sprite, eArtifactType part);
	void ShowIcon(std::string_view address, int size = 72);
	void ShowStars(int grade, int evolution);
	void ShowLevel(int level);

	Picture *kIconTex = nullptr, *kSkillIconTex = nullptr, *kWeaponUnitIconTex = nullptr, *kEquipUnitIconTex = nullptr;
	Sprite *kIconSpr = nullptr, *kFrmSpr = nullptr, *kBGSpr = nullptr, *kCharBGSpr = nullptr;
	Sprite *kTypeSpr = nullptr, *kDispositionSpr = nullptr, *kCoreTypeSpr = nullptr;
	Sprite *kLvBG = nullptr, *kSkillIconBG = nullptr, *kCountBG = nullptr;
	Label *kLvLabel = nullptr, *kCountLabel = nullptr, *kNumberLabel = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	Object *kDisSpr = nullptr, *kSelSpr = nullptr, *kWarningObj = nullptr, *kImpossibleObj = nullptr;
	Object *kNumberObj = nullptr, *kNewSpr = nullptr, *kLockSpr = nullptr, *kNotHaveObj = nullptr;
	Callback _callback;
	std::optional<RewardData> _rewardData;
	bool _btnEnable = true;
};
