/*
 * Answers whether conditions from the tables are met, and words them for the player. IsCheckUnLock
 * and GetUnLockString share the type names of eUnLockType: one tests the value against the
 * player's state, the other turns it into text. Screens have conditions of their own, which
 * WhyClosed reduces to a single reason; the check and the lock text both start from that reason,
 * so they agree. A screen closed by level borrows the sentence of UnLock_Rank.
 */
#include "game/rules/UnLock.h"

#include "engine/core/Text.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/Formats.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/TimeTexts.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"
#include "schema/ProgressEnums.h"

#include <algorithm>

// Conditions ----------------------------------------------------------------------------------------------------------

static bool HasPieces(const GameInfo& info, int pieceId, int least, int most)
{
	const UnitPieceData* pieces = info.UnitPieceList.Look(pieceId);
	// Both ends belong to the band, so 89 and 90 pieces fall into neighbouring bands. Without an
	// entry for the piece the answer is false, whatever the band.
	return pieces && least <= pieces->Count && pieces->Count <= most;
}

static bool IsSubscribed(const GameInfo& info, int monthlyId)
{
	const MonthlyFeeData* pass = info.MonthlyFeeList.Look(monthlyId);
	return pass && pass->EndTime > GetCurrentServerTime(info);
}

/// What can raise a unit of grade 5: untouched ones of that grade, and the item that replaces one.
static int64_t CountGrade5Materials(const GameInfo& info)
{
	constexpr int kMaterialItem = 103004;
	// The item's whole stack is added to the number of matching units: 2 items and 3 units make 5.
	return GetHaveCount(info, eREWARDTYPE::ITEM, kMaterialItem) +
		std::count_if(info.UnitList.begin(), info.UnitList.end(), [](const UnitRef& unit) {
			// The null test has to stay first, since the rarity is read through TableData. Units
			// without a row are not counted.
			return unit->TableData && unit->TableData->Rarity != eRarityType::Rarity_Legend && unit->Grade == 5 &&
				unit->Level == 1 && unit->Evolution == 0;
		});
}

static bool IsLobbyScreenOnTop(eUnLockUIType screen)
{
	// Names of eUnLockUIType carry the prefix that the screen's own name lacks: "ArenaPopup" on
	// top matches "UIArenaPopup". Outside the lobby nothing matches.
	return Application::Instance().SceneType == eSceneType::Lobby && "UI" + EnumText(Screens().TopScreen()) == EnumText(screen);
}

static bool HadTowerRank(const GameInfo& info, int rank)
{
	// The previous rank has to match exactly, a better one does not count, and it holds up to and
	// including UserEndTime.
	return info.TowerData->TowerPrevRank == rank && info.TowerData->UserEndTime >= GetCurrentServerTime(info);
}

bool IsCheckUnLock(const GameInfo& info, std::string_view type, int value)
{
	if (type.empty())
		return true;
	switch (EnumFromName<eUnLockType>(type))
	{
	case eUnLockType::UnLock_Rank:
		return info.UserData.Level >= value;
	case eUnLockType::UnLock_ChapterClear:
		// Being in the list is enough; nothing in the entry is looked at.
		return info.StageClearList.Look(value) != nullptr;
	case eUnLockType::UnLock_StoreID:
		return IsHaveStoreData(info, value);
	case eUnLockType::UnLock_MonthlyID:
		return IsSubscribed(info, value);
	case eUnLockType::UnLock_FragID8089:
		// The value is the id of the pieces; the band itself is fixed by the type. A new band
		// needs a type of its own.
		return HasPieces(info, value, 80, 89);
	case eUnLockType::UnLock_FragID9099:
		return HasPieces(info, value, 90, 99);
	case eUnLockType::UnLock_FragID6079:
		return HasPieces(info, value, 60, 79);
	case eUnLockType::UnLock_Grade5MatCnt:
		// Equal, not at least: with 3 materials a value of 3 is fulfilled and a value of 2 is not.
		return CountGrade5Materials(info) == value;
	case eUnLockType::UnLock_UIIndex:
		return IsLobbyScreenOnTop(static_cast<eUnLockUIType>(value));
	case eUnLockType::UnLock_NotWeaponID:
		return !info.CheckBook(eREWARDTYPE::UNITWEAPON, value);
	case eUnLockType::UnLock_HaveWeaponID:
		return info.CheckBook(eREWARDTYPE::UNITWEAPON, value);
	case eUnLockType::UnLock_HaveUnitID:
		return info.CheckBook(eREWARDTYPE::UNIT, value);
	case eUnLockType::UnLock_HaveItemID:
		return GetHaveCount(info, eREWARDTYPE::ITEM, value) > 0;
	case eUnLockType::UnLock_TowerPreRank:
		return HadTowerRank(info, value);
	}
	// A type without a case above keeps its content locked.
	return false;
}

static std::string ValueText(const GameInfo& info, eUnLockType type, int value)
{
	switch (type)
	{
	case eUnLockType::UnLock_Rank:
	case eUnLockType::UnLock_TowerPreRank:
	case eUnLockType::UnLock_Grade5MatCnt:
		return ToCount(value);
	case eUnLockType::UnLock_ChapterClear:
	{
		// The value is the id of a stage, but the player is told the number of its chapter.
		const StageRow* stage = info.GameTable->FindStage(value);
		return stage ? ToCount(stage->Chapter) : std::string();
	}
	case eUnLockType::UnLock_StoreID:
	{
		const StoreRow* product = info.GameTable->FindStore(value);
		return product ? info.Texts.GetText(product->ProductName) : std::string();
	}
	case eUnLockType::UnLock_HaveWeaponID:
		return GetRewardName(info, eREWARDTYPE::UNITWEAPON, value);
	case eUnLockType::UnLock_HaveUnitID:
		return GetRewardName(info, eREWARDTYPE::UNIT, value);
	case eUnLockType::UnLock_HaveItemID:
		return GetRewardName(info, eREWARDTYPE::ITEM, value);
	// Covers types whose value has no wording, such as the bands of pieces. A description is still
	// made for them, with an empty text filled in.
	default:
		return {};
	}
}

std::string GetUnLockString(const GameInfo& info, std::string_view type, int value, bool isDescription)
{
	if (type.empty())
		return {};
	const auto kind = EnumFromName<eUnLockType>(type);
	const std::string text = ValueText(info, kind, value);
	// The key of the sentence comes from the member's name, as in "UnLock_Rank_Msg", so a new type
	// needs a text under such a key.
	return isDescription ? info.Texts.GetText(EnumText(kind) + "_Msg", text) : text;
}

// Products ------------------------------------------------------------------------------------------------------------

bool IsHaveStoreData(const GameInfo& info, int storeId)
{
	const StoreSaleRow* sale = info.GameTable->FindStoreSale(storeId);
	// A product without a sale row counts as not bought, even if the player's list has an entry
	// for it.
	const StoreData* bought = sale ? info.StoreList.Look(storeId) : nullptr;
	if (!bought)
		return false;
	const auto kind = sale->LimitType;
	// Purchases under LimitCnt do not lapse, so the reset time is ignored for them. For the other
	// kinds the entry is void from the very moment of the reset.
	if (kind != eStoreSaleKind::LimitCnt && bought->ResetTime <= GetCurrentServerTime(info))
		return false;
	// For CycleMinute an entry that has not been reset yet is proof enough. Otherwise the count
	// decides, and an entry with 0 means not bought.
	return kind == eStoreSaleKind::CycleMinute || bought->TypeVal > 0;
}

// Screens -------------------------------------------------------------------------------------------------------------

enum class eClosed
{
	// The reasons below are tested in the order they stand in, and the first that applies is the
	// one reported.
	Open,
	NotReleased,
	TooEarly,
	LevelTooLow
};

static DateTime OpeningTime(const ContentOpenCondRow& condition)
{
	return condition.OpenCkDate.empty() ? DateTime() : ParseTableTime(condition.OpenCkDate, true);
}

static eClosed WhyClosed(const GameInfo& info, const ContentOpenCondRow& condition)
{
	constexpr int kNobody = 999; // the level of what is not finished yet
	// Has to come before the level test, or the player would be told to reach level 999.
	if (condition.UserRank == kNobody)
		return eClosed::NotReleased;
	// Comes before the level, so someone who is both too early and too low is told the date first.
	// At the opening time itself the screen counts as open.
	if (!condition.OpenCkDate.empty() && OpeningTime(condition) > GetCurrentServerTime(info))
		return eClosed::TooEarly;
	return info.UserData.Level < condition.UserRank ? eClosed::LevelTooLow : eClosed::Open;
}

static std::string TextOf(const GameInfo& info, eClosed reason, const ContentOpenCondRow& condition)
{
	switch (reason)
	{
	case eClosed::Open:
		break;
	case eClosed::NotReleased:
		return info.Texts.GetText("UnLock_OpenCond_Lock");
	case eClosed::TooEarly:
		// The time goes in without a frame, as it is filled into a sentence of its own.
		return info.Texts.GetText(
			"UnLock_OpenCond_OpenTime", GetRemainTime(info, eTimeFormatStyle::MaxMinute, OpeningTime(condition), false));
	case eClosed::LevelTooLow:
		return GetUnLockString(info, EnumName(eUnLockType::UnLock_Rank), condition.UserRank, true);
	}
	return {};
}

/// Null for what needs no condition.
static const ContentOpenCondRow* FindCondition(const GameInfo& info, std::string_view screen)
{
	// With IsReview set no condition is looked up at all, which opens each screen that asks
	// through here.
	return Application::Instance().IsReview ? nullptr : info.GameClientTable->FindContentOpenCond(screen);
}

std::string GetContentLockText(const GameInfo& info, std::string_view screen)
{
	const ContentOpenCondRow* condition = FindCondition(info, screen);
	return condition ? TextOf(info, WhyClosed(info, *condition), *condition) : "";
}

bool IsCheckContentOpen(const GameInfo& info, std::string_view screen, bool showPopup)
{
	const ContentOpenCondRow* condition = FindCondition(info, screen);
	const eClosed reason = condition ? WhyClosed(info, *condition) : eClosed::Open;
	// The condition can be dereferenced here because without one the reason is Open, which ends
	// the test.
	if (showPopup && reason != eClosed::Open)
		Screens().ShowToast(TextOf(info, reason, *condition));
	return reason == eClosed::Open;
}

bool IsTutorial(const GameInfo& info)
{
	// With TutorialFlag off the answer is false, whatever step is stored.
	return Application::Instance().ConfigData.TutorialFlag && info.UserData.TutorialStep < eTutorialStep::FirstTutorial_End;
}
