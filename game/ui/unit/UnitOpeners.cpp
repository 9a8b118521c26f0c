/*
 * Turns request structs into opened screens, with one Open overload for each request type. Some
 * overloads give FManager a lambda that passes the data on through the popup's SetData; others
 * call the popup's own static Open. The lambdas capture by value, so they do not depend on the
 * caller's request still existing when they run.
 */
#include "game/screens/FManager.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/common/ScreenOpeners.h"
#include "game/ui/summon/UIRecruitPopup.h"
#include "game/ui/unit/UIUnitPopup.h"

TaskHandle Open(const OpenUnitUpgrade& request)
{
	return FManager::Instance().ShowUI<UIUnitPopup>(
		[request](UIUnitPopup& screen) { screen.SetData(request.unitUid, UIUnitPopup::eTabType::Upgrade); });
}

TaskHandle Open(const OpenRecruit& request)
{
	return FManager::Instance().ShowUI<UIRecruitPopup>([request](UIRecruitPopup& popup) { popup.SetData(request.pieceId); });
}

TaskHandle Open(const OpenSlotBuy& request)
{
	return FManager::Instance().ShowUI<UISlotBuyPopup>([request](UISlotBuyPopup& popup) { popup.SetData(request.slots); });
}

TaskHandle Open(const OpenCoreLevelUp& request)
{
	return UICoreLevelUpPopup::Open(GameInfo::Instance().GetArtifactData(request.artifactUid));
}

TaskHandle Open(const OpenEquipmentDetail& request)
{
	// Both are looked up by uid here, and the popup receives the references instead of the ids.
	const UnitRef unit = GameInfo::Instance().GetUnitData(request.unitUid);
	const ArtifactRef artifact = GameInfo::Instance().GetArtifactData(request.artifactUid);
	// Without a unit or its table row nothing opens, and the caller gets an empty handle.
	if (!unit || !unit->TableData)
		return {};
	// The part is read from the artifact's row, so with no artifact the popup gets NONE.
	const eArtifactType part = artifact && artifact->TableData ? artifact->TableData->Parts : eArtifactType::NONE;
	return FManager::Instance().ShowUI<UIEquipmentDetailPopup>(
		[=](UIEquipmentDetailPopup& popup) { popup.SetData(unit, part, artifact); });
}

TaskHandle Open(const OpenBookUnitDetail& request) { return UIBookUnitDetailPopup::Open(request.unitId, request.units); }

TaskHandle Open(const OpenBookWeaponDetail& request) { return UIBookWeaponDetailPopup::Open(request.weaponId, {}); }
