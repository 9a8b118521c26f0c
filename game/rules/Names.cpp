/*
 * Turns types, table rows and amounts into text for the player. Most functions build a text key
 * from an enum member's name or take it from a row, and let info.Texts look it up. GetRewardName
 * is the common entry for rewards and hands each kind to its own function, while
 * GetRewardCntStrByType gives the amount beside it. A missing row leads to an empty string, so
 * callers need not check the tables first. Since keys contain the names of enum members, renaming
 * a member also means renaming its texts.
 */
#include "game/rules/Names.h"

#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/base/Formats.h"
#include "game/rules/Goods.h"
#include "game/state/GameInfo.h"

// Rewards -------------------------------------------------------------------------------------------------------------

std::string GetGoodsName(const GameInfo& info, eGOODSTYPE type) { return info.Texts.GetText("GOODSTYPE_" + EnumText(type)); }

std::string GetTicketName(const GameInfo& info, eTICKETTYPE type) { return info.Texts.GetText("TICKETTYPE_" + EnumText(type)); }

std::string GetSchoolRewardName(const GameInfo& info, eSCHOOLRWDTYPE type)
{
	return info.Texts.GetText("SCHOOLRWDTYPE_" + EnumText(type));
}

// Only the part goes into the key, so all cores for the same part share one name, whatever their
// grade.
std::string GetArtifactName(const GameInfo& info, const ArtifactsRow& core)
{
	return info.Texts.GetText("Artifact_" + EnumText(core.Parts));
}

std::string GetAccountOptionName(const GameInfo& info, std::string_view type, int condition)
{
	// The key has the form type_condition_Name, so each pair of type and condition needs a text of
	// its own.
	return info.Texts.GetText(Format("{0}_{1}_Name", type, condition));
}

/// Of a row that has its own; empty without the row.
template <class Row>
static std::string NameOf(const GameInfo& info, const Row* row)
{
	// The Name column holds a text key, not the text itself.
	return row ? info.Texts.GetText(row->Name) : std::string();
}

// `index` is the row of the fragment, not of the unit. The unit is found through TargetUnitID, and
// its translated name is then put into the text for fragments.
static std::string NameOfPiece(const GameInfo& info, int index)
{
	const PortalFragmentRow* piece = info.GameTable->FindPortalFragment(index);
	const UnitRow* unit = piece ? info.GameTable->FindUnit(piece->TargetUnitID) : nullptr;
	return unit ? info.Texts.GetText("PortalFragment_Name", NameOf(info, unit)) : std::string();
}

std::string ListNames(const GameInfo& info, const std::vector<std::string>& names)
{
	using enum eLANGUAGE;
	const eLANGUAGE language = info.Texts.Language();
	// Japanese and both Chinese scripts use the ideographic comma, which takes no space after it.
	return Join(names, language == JPN || language == CHS || language == CHT ? "、" : ", ");
}

std::string GetItemDesc(const GameInfo& info, const ItemTbLRow& item)
{
	// Both values are passed on for every item; the description decides where they appear.
	return info.Texts.GetText(item.Desc, ToCount(item.Value1), ToCount(item.Value2));
}

std::string GetFragmentDesc(const GameInfo& info, int index)
{
	const PortalFragmentRow* piece = info.GameTable->FindPortalFragment(index);
	const UnitRow* unit = piece ? info.GameTable->FindUnit(piece->TargetUnitID) : nullptr;
	if (!unit)
		return {};
	// Any copy counts, as the comparison is by table row and not by the unit's own UID.
	const bool isMet = std::ranges::any_of(info.UnitList, [unit](const UnitRef& own) { return own->TableID == unit->ID; });
	return info.Texts.GetText(isMet ? "PortalFragment_DescMet" : "PortalFragment_Desc", NameOf(info, unit));
}

std::string GetRewardName(const GameInfo& info, eREWARDTYPE type, int index)
{
	const GameTable& tables = *info.GameTable;
	// What `index` means depends on the kind: for goods, tickets and school rewards it is the enum
	// value itself, for the others the number of a row in that kind's table.
	switch (type)
	{
	case eREWARDTYPE::GOODS:
		return GetGoodsName(info, static_cast<eGOODSTYPE>(index));
	case eREWARDTYPE::TICKET:
		return GetTicketName(info, static_cast<eTICKETTYPE>(index));
	case eREWARDTYPE::SCHOOL:
		return GetSchoolRewardName(info, static_cast<eSCHOOLRWDTYPE>(index));
	case eREWARDTYPE::ITEM:
		return NameOf(info, tables.FindItemTbL(index));
	case eREWARDTYPE::UNIT:
		return NameOf(info, tables.FindUnit(index));
	case eREWARDTYPE::UNITWEAPON:
		return NameOf(info, tables.FindUnitWeapon(index));
	case eREWARDTYPE::UNITFRAGMENT:
		return NameOfPiece(info, index);
	case eREWARDTYPE::ARTIFACT:
	{
		const ArtifactsRow* core = tables.FindArtifacts(index);
		return core ? GetArtifactName(info, *core) : std::string();
	}
	case eREWARDTYPE::ARTIFACTCREATE:
		return NameOf(info, tables.FindArtifactsCreate(index));
	case eREWARDTYPE::ACCOUNTOPTION:
	{
		const AccountOptionRow* option = tables.FindAccountOption(index);
		return option ? GetAccountOptionName(info, option->Type, option->Condition) : std::string();
	}
	// Kinds such as MONTHLY, RANDOM and SELECT end here and have no name.
	default:
		return {};
	}
}

std::string GetRewardCntStrByType(const GameInfo& info, eREWARDTYPE type, int index, int64_t value)
{
	switch (type)
	{
	case eREWARDTYPE::GOODS:
	case eREWARDTYPE::TICKET:
	case eREWARDTYPE::ITEM:
	case eREWARDTYPE::RANDOM:
	case eREWARDTYPE::UNITFRAGMENT:
	case eREWARDTYPE::SELECT:
	case eREWARDTYPE::SCHOOL:
		// These show their amount even when it is 0, unlike the two kinds below.
		return ToCount(value);
	case eREWARDTYPE::ACCOUNTOPTION:
		return value >= 1 ? info.Texts.GetText("AO_IconCount", value) : std::string();
	case eREWARDTYPE::MONTHLY:
	{
		// A count goes before the duration. Only without one does the pass show its days: an
		// ApplyDay of 30 gives "30" followed by the text for days.
		if (value >= 1)
			return info.Texts.GetText("AO_IconCount", value);
		const MonthlyRow* pass = info.GameTable->FindMonthly(index);
		return pass && pass->ApplyDay > 0 ? std::to_string(pass->ApplyDay) + info.Texts.GetText("Day") : std::string();
	}
	// Units and artifacts, among others, show no number on the icon.
	default:
		return {};
	}
}

// Schools and units ---------------------------------------------------------------------------------------------------

std::string GetDepartmentSlotName(const GameInfo& info, eDepartmentType type)
{
	return info.Texts.GetText("School_" + EnumText(type) + "Title");
}

std::string GetSchoolJoinCondiName(const GameInfo& info, eJoinCondiType type)
{
	switch (type)
	{
	case eJoinCondiType::Public:
		return info.Texts.GetText("School_StatePublicFree");
	case eJoinCondiType::Invite:
		return info.Texts.GetText("School_StatePublicInv");
	case eJoinCondiType::Private:
		return info.Texts.GetText("School_StateNotPublic");
	}
	// Reached only by a value that none of the cases names.
	return {};
}

std::string GetSchoolJoinCondiName(const GameInfo& info, eSchoolMemberType type)
{
	return info.Texts.GetText("School_Class" + EnumText(type));
}

std::string GetRelationChargeDesc(const GameInfo& info, const UnitRelationRow& relation)
{
	const float speed = relation.ChargeSPD;
	// Exactly 1 is normal, so 1.01 already counts as fast and 0.99 as slow.
	return info.Texts.GetText(speed == 1 ? "RelationGaugeCharge_Normal"
			: speed > 1                  ? "RelationGaugeCharge_Fast"
										 : "RelationGaugeCharge_Slow");
}

std::string GetDispositionOptTypeName(const GameInfo& info, eDispositionOptSlot slot)
{
	return info.Texts.GetText("Disposition_" + EnumText(slot));
}

std::string GetBookUnitClassName(const GameInfo& info, eClassType type)
{
	// The class name is a text too, so it is looked up first and then inserted into the outer one.
	return info.Texts.GetText("Book_MaxLevel_TypeStatus", info.Texts.GetText(EnumText(type)));
}

std::string GetCurrentMaxString(const GameInfo& info, const FormatValue& current, const FormatValue& max, bool isRed)
{
	// Formatted before it is coloured, so that the colour encloses the finished number. The two
	// amounts are not compared here: whether red is due is up to the caller.
	const std::string owned = CountText(current, "#,##0");
	return info.Texts.GetText(
		"Common_Count", isRed ? info.Texts.GetColoredText(eTextColor::Text_Red, owned) : owned, CountText(max, "#,##0"));
}

std::string GetPriceList(const GameInfo& info, const std::map<int, int>& items, int gold)
{
	std::vector<std::string> lines;
	// The map is ordered by item id, which keeps the lines in the same order each time.
	for (const auto& [id, count] : items)
		lines.push_back(Format("{0}: {1}", GetRewardName(info, eREWARDTYPE::ITEM, id),
			info.Texts.GetText("Common_CountOf", ToCount(count), ToCount(GetHaveCount(info, eREWARDTYPE::ITEM, id)))));
	// Without a price in gold the line is left out, and with no items either the result is empty.
	if (gold > 0)
		lines.push_back(info.Texts.GetText("Common_Gold", ToCount(gold)));
	return Join(lines, "\n");
}

int GetUserMarkID(const GameInfo& info, eREWARDTYPE group, int id)
{
	// A mark that is set is returned as it is, without a look at the table.
	if (id != 0)
		return id;
	// A BookIdx of 0 means that the mark belongs to no page of the book. GetPlaceableUnits relies
	// on the same rule and skips such marks.
	const UserMarkRow* mark =
		info.GameTable->FindUserMark([group](const UserMarkRow& row) { return row.GroupID == group && row.BookIdx == 0; });
	return mark ? mark->ID : 0;
}
