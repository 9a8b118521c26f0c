/// The equipment screen of one unit: its eight artifact slots, the player's artifacts of one part, and what the selected one
/// would change. It puts artifacts on, takes them off and destroys them.
#pragma once

#include "engine/widget/Grid.h"
#include "game/characters/stage/LobbyUnitManager.h"
#include "game/requests/Request.h"
#include "game/ui/artifact/EquipmentPopups.h"
#include "game/ui/common/skills/ToolTips.h"
#include "game/ui/slots/CoreSlots.h"

class UIEquipmentDetailPopup : public FComponent
{
	FIELDS(UIEquipmentDetailPopup, kPartTab, kCoreFList, kEmptyObj, kEmptyHintLabel, kCountLabel, kEquipToggle, kFilterToggle,
		kLobbyUnit, kUnitNameLabel, kRareUnit, kLevelLabel, kEquipCoreSlotList, kSetSprList, kSetGrid, kSetEffObjList,
		kSetToolTip, kPowerLabel, kPowerChange, kLevelledStats, kLevelledChange, kStatsScroll, kStatsGrid, kStatsList,
		kStatChangeList, kSelectEquipmentDetail, kEquipedEquipmentDetail, kNoSelectObj, kMainStatLabel, kAutoFillBtn,
		kFindCoresObj, kForgeNoticeObj, kSelectCompareToggle, kEquipBtn, kUnEquipBtn, kUpgradeBtn, kUnEquipCampaignUnit,
		kLevelUpCampaignUnit, kStatsChangeUnit)
	OPERATIONS(UIEquipmentDetailPopup, OnClick_AutoFill, OnClick_Equip, OnClick_UnEquip, OnClick_Upgrade, OnClick_AddSlotBtn,
		OnClick_SetOptionToolTip, OnClick_Storeroom, OnClick_Workshop, OnClick_NextPupil)

public:
	/// The part NONE lists all parts; the artifact may be null.
	void SetData(UnitRef unit, eArtifactType part, ArtifactRef artifact);
	const UnitRef& Wearer() const { return _selUnitData; }

	Task WaitShowCheck() override;
	void InitComponent() override;
	void ReEnable() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	/// For another selection: the account is the same, and the best outfit takes a while.
	void Redraw();
	void RedrawFromTop();
	void ShowFigure();
	void ShowList();
	void ShowRow(UIItemListSlot& row, int index);
	void ShowEquipment();
	void ShowStats();
	void ShowSelection();

	void OnCallBack_CoreListSlot(UICoreListSlot& slot);
	void OpenFilter();
	/// The card of the artifact that the selected one would replace.
	void ShowWornCard(bool isShown);
	void CloseCompare();

	/// Fills the empty slots with the best free artifacts. Once there is nothing to fill, offers better ones for the others.
	void OnClick_AutoFill();
	Task FillPlaces(std::vector<ArtifactRef> found);
	void AskForBetter();
	void ShowPromising();
	Task PutOnAll(std::vector<ArtifactRef> artifacts);
	void OnClick_Equip();
	void OnClick_UnEquip();
	void OnClick_Upgrade();
	void OnClick_AddSlotBtn();
	void OnClick_SetOptionToolTip();
	void OnClick_Storeroom();
	void OnClick_Workshop();
	void OnClick_NextPupil(int direction);
	void AskToDestroy(const ArtifactRef& artifact);
	/// A callback for a dialog: sends what `send` makes, and shows the outcome.
	std::function<void()> ChangeWith(std::function<Request()> send);
	void SelectWorn();
	Task Change(std::function<Request()> send);

	FTab* kPartTab = nullptr;
	FList* kCoreFList = nullptr;
	FToggle *kEquipToggle = nullptr, *kFilterToggle = nullptr, *kSelectCompareToggle = nullptr;
	LobbyUnitController* kLobbyUnit = nullptr;
	Label *kCountLabel = nullptr, *kUnitNameLabel = nullptr, *kLevelLabel = nullptr, *kPowerLabel = nullptr;
	Label* kEmptyHintLabel = nullptr;
	Label* kMainStatLabel = nullptr; // of the chosen place
	UIRareUnit* kRareUnit = nullptr;
	std::vector<UICoreListSlot*> kEquipCoreSlotList;
	std::vector<Sprite*> kSetSprList;
	Grid* kSetGrid = nullptr;
	std::vector<Object*> kSetEffObjList;
	UISetArtifactToolTipUnit* kSetToolTip = nullptr;
	UIUpDownLabelUnit* kPowerChange = nullptr;
	UIStatsUnit* kLevelledStats = nullptr; // the power once the core has as many levels as the worn one
	UIUpDownLabelUnit* kLevelledChange = nullptr;
	ScrollView* kStatsScroll = nullptr;
	Grid* kStatsGrid = nullptr;
	std::vector<UIStatsUnit*> kStatsList;
	std::vector<UIUpDownLabelUnit*> kStatChangeList;
	UIEquipmentDetailUnit *kSelectEquipmentDetail = nullptr, *kEquipedEquipmentDetail = nullptr;
	Object *kEmptyObj = nullptr, *kNoSelectObj = nullptr, *kFindCoresObj = nullptr, *kForgeNoticeObj = nullptr;
	Button *kAutoFillBtn = nullptr, *kEquipBtn = nullptr, *kUnEquipBtn = nullptr, *kUpgradeBtn = nullptr;
	UIGuerrillaCampaignUnit *kUnEquipCampaignUnit = nullptr, *kLevelUpCampaignUnit = nullptr;
	UIStatsChangeUnit* kStatsChangeUnit = nullptr;

	UnitRef _selUnitData;
	std::vector<UnitRef> _pupils; // stays in this order, whatever they put on
	eArtifactType _selectPartType = eArtifactType::NONE;
	ArtifactRef _selArtifact;
	std::vector<ArtifactRef> _artifactList;
	FilterData _filterData;
	bool _isRefreshScroll = true;
	bool _isShowEquip = true;
	bool _canFill = false; // spare cores would make the pupil stronger
};
