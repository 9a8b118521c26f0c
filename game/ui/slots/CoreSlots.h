/// Rows for a unit's artifact sockets, an artifact's sub options, and attribute research.
#pragma once

#include "game/screens/Widgets.h"
#include "game/state/ArtifactData.h"
#include "game/ui/common/UIRareUnit.h"
#include "game/ui/slots/HoldableSlot.h"

/// One of a unit's eight artifact sockets. Template: Slot/CoreListSlot, 88 x 88.
class UICoreListSlot : public FSlot
{
	FIELDS(UICoreListSlot, kPartIconSpr, kPartLabel, kRaritySpr, kIconTex, kLevelLabel, kTypeSpr, kRareUnit, kSelectObj, kLockObj,
		kLockLabel, kNoticeObj)
	OPERATIONS(UICoreListSlot, OnClick_Slot)

public:
	using Callback = std::function<void(UICoreListSlot&)>;

	int Index = 0;
	ArtifactRef Artifact; // null while the socket is empty
	eArtifactType ArtifactSlotType = eArtifactType::NONE;

	/// Clears the marks.
	void UpdateSlot(int index, eArtifactType part, int64_t artifactUID, Callback callback);
	void SetLock(bool isOn) { kLockObj->SetActive(isOn); }
	void SetSelect(bool isOn) { kSelectObj->SetActive(isOn); }
	/// A red dot: there is something to put in.
	void SetNotice(bool isOn) { kNoticeObj->SetActive(isOn); }

private:
	void ShowArtifact(const ArtifactData& core);
	void OnClick_Slot() { Notify(_callback, *this); }

	Sprite *kPartIconSpr = nullptr, *kRaritySpr = nullptr, *kTypeSpr = nullptr;
	Label *kPartLabel = nullptr, *kLevelLabel = nullptr, *kLockLabel = nullptr;
	Picture* kIconTex = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	Object *kSelectObj = nullptr, *kLockObj = nullptr, *kNoticeObj = nullptr;
	Callback _callback;
};

/// A sub option, or the level at which it opens. Template: Slot/CoreSubOptionSlot, `width` x 40.
class UICoreSubOptionSlot : public FSlot
{
	FIELDS(UICoreSubOptionSlot, kNameLabel, kValueLabel, kLockObj, kLockLabel, kOpenEffect)

public:
	/// Null is an option that has not opened yet.
	void UpdateSlot(int index, const ArtifactOptData* data);
	void ShowOpenEffect();

private:
	Label *kNameLabel = nullptr, *kValueLabel = nullptr, *kLockLabel = nullptr;
	Object *kLockObj = nullptr, *kOpenEffect = nullptr;
};

/// One researchable stat with a pip for each level. Template: Slot/AttributeStatSlot, `width` x 52.
class UIAttributeStatSlot : public FSlot
{
	FIELDS(UIAttributeStatSlot, kAttriLabel, kIconSpr, kSelObj, kEffectSpr, kLevelUpSprList, kLevelSprGrid)
	OPERATIONS(UIAttributeStatSlot, OnClick_Slot)

public:
	using OnClickSlotCallBack = std::function<void(eUnitAttributeType, eAttributeOptSlot)>;

	/// Pips from `limitLevel` on are not available yet. Clears the selection and the effect.
	void UpdateSlot(eUnitAttributeType attrType, eAttributeOptSlot optType, int level, int maxLevel, int limitLevel,
		OnClickSlotCallBack callback);
	void SetSelect(bool isOn) { kSelObj->SetActive(isOn); }
	/// Lights the next level's pip.
	void SetEffect(bool isOn);
	/// The next level's pip; null at the last level.
	Object* GetNextLevelTransform() const;

private:
	void OnClick_Slot() { Notify(_callBack, _attrType, _optType); }

	Label* kAttriLabel = nullptr;
	Sprite *kIconSpr = nullptr, *kEffectSpr = nullptr;
	Object* kSelObj = nullptr;
	std::vector<Sprite*> kLevelUpSprList;
	Grid* kLevelSprGrid = nullptr;
	eUnitAttributeType _attrType = eUnitAttributeType::NONE;
	eAttributeOptSlot _optType = eAttributeOptSlot::HP;
	int _level = 0;
	int _maxLevel = 0;
	OnClickSlotCallBack _callBack;
};
