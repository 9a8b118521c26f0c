/// The small pieces of the equipment screen: an artifact's card, the confirmation of a change, and the notice of a closed slot.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UIItemListSlot.h"

/// An artifact with its options, and how near it brings a unit to its set. Template: Widget/EquipmentDetail, 384 x 292.
class UIEquipmentDetailUnit : public FUnit
{
	FIELDS(UIEquipmentDetailUnit, kItemListSlot, kNameLabel, kRareUnit, kRareSpr, kRareLabel, kMainOpt, kSubOpt, kSetOptObj,
		kSetOptSpr, kSetOptNameLabel, kSetOptDescLabel, kEquipObj, isHideClick)

public:
	/// The unit may be null.
	void SetData(const ArtifactRef& artifact, const UnitData* unit);
	void Show(const ArtifactRef& artifact, const UnitData* unit);
	/// Runs once, when a tap elsewhere has hidden the card.
	void SetOnClickHideCallBack(std::function<void()> callback) { _onClickHideCallBack = std::move(callback); }

private:
	void OnActivated() override { _isNew = true; }
	void OnFrame() override;
	void ShowSet(const ArtifactData& artifact, const UnitData* unit);

	UIItemListSlot* kItemListSlot = nullptr;
	Label *kNameLabel = nullptr, *kRareLabel = nullptr, *kSetOptNameLabel = nullptr, *kSetOptDescLabel = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	Sprite *kRareSpr = nullptr, *kSetOptSpr = nullptr;
	UITwoLabelUnit* kMainOpt = nullptr;
	std::vector<UITwoLabelUnit*> kSubOpt;
	Object *kSetOptObj = nullptr, *kEquipObj = nullptr;
	bool isHideClick = true;

	bool _isNew = false; // the tap that showed it must not hide it
	std::function<void()> _onClickHideCallBack;
};

/// Shows what comes off, what goes on, and the gold that it takes.
class UIEquipmentChangePopup : public FComponent
{
	FIELDS(UIEquipmentChangePopup, kPupilTex, kDescLabel, kNoBtn, kDestroyBtn, kPriceUnit, kRemoveSlot, kChangeObj, kOriginSlot,
		kChangeSlot, kChangeArrow, kSwapArrow, kCampaignUnit)
	OPERATIONS(UIEquipmentChangePopup, OnClick_YesBtn, OnClick_NoBtn)

public:
	struct Question
	{
		eEquipmentArtifactType type = eEquipmentArtifactType::NONE;
		int gold = 0;
		std::string title = {}, description = {};
		ArtifactRef origin = {}, change = {};
		std::function<void()> confirm = {};
		std::function<void()> destroy = {}; // replaces Cancel; the popup stays open
		UnitRef unit = {};                  // whose equipment it is
	};

	void SetData(Question question) { _question = std::move(question); }
	void Renewal() override;

private:
	void OnClick_YesBtn();
	void OnClick_NoBtn();

	Picture* kPupilTex = nullptr;
	Label* kDescLabel = nullptr;
	Object *kNoBtn = nullptr, *kDestroyBtn = nullptr, *kChangeObj = nullptr, *kChangeArrow = nullptr, *kSwapArrow = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	UIItemListSlot *kRemoveSlot = nullptr, *kOriginSlot = nullptr, *kChangeSlot = nullptr;
	UIGuerrillaCampaignUnit* kCampaignUnit = nullptr;

	Question _question;
};

/// Says which evolution opens the slot of a ring or pendant.
class UIEquipmentNotiPopup : public FComponent
{
	FIELDS(UIEquipmentNotiPopup, kDescLabel, kNeedEvoLabel, kItemSlot, kRareSpr, kRareLabel)

public:
	void SetData(ArtifactRef artifact) { _artifactData = std::move(artifact); }
	void Renewal() override;

private:
	Label *kDescLabel = nullptr, *kNeedEvoLabel = nullptr, *kRareLabel = nullptr;
	UIItemListSlot* kItemSlot = nullptr;
	Sprite* kRareSpr = nullptr;

	ArtifactRef _artifactData;
};
