// How the offline server keeps the school. Counters and boosts are not kept; LocalAccount keeps the chat.
#include "game/state/SaveForm.h"
#include "game/state/SchoolData.h"

// Each element reads or writes its own entries, under keys built from `owner` and its place in the
// list. The list must have its final length beforehand, so callers pass it to form.Count first. An
// empty list touches no keys.
template <class Member>
static void KeepMembers(SaveForm& form, std::string_view owner, std::vector<Member>& members)
{
	for (size_t i = 0; i < members.size(); i++)
		members[i].Keep(form, owner, static_cast<int>(i));
}

// A mission keeps its group, progress and reward flag. Its table row is a pointer, which means
// nothing in a later run, so loading looks it up again.
static void KeepMissions(SaveForm& form, std::vector<SchoolAchieveGroupData>& missions)
{
	form.Count("SchoolAchieveCount", missions);
	for (int i = 0; i < std::ssize(missions); i++)
	{
		SchoolAchieveGroupData& mission = missions[static_cast<size_t>(i)];
		form.Number(Format("SchoolAchieve_GID_{0}", i), mission.GID);
		form.Number(Format("SchoolAchieve_CurrentValue_{0}", i), mission.CurrentValue);
		form.Flag(Format("SchoolAchieve_bReward_{0}", i), mission.bReward);
		mission.Index = i;
		if (!form.IsLoading())
			continue;
		// The place in the list picks the row of the group: the mission at i = 2 gets rows[2].
		// With only two rows it gets null and is dropped below.
		const auto rows = form.Info.GameTable->FindAllSchoolAchieve(
			[&mission](const SchoolAchieveRow& row) { return row.GroupID == mission.GID; });
		mission.TableData = i < std::ssize(rows) ? rows[static_cast<size_t>(i)] : nullptr;
	}
	// Done after the loop, since erasing inside it would shift the places that the keys and Index
	// are built from.
	std::erase_if(missions, [](const SchoolAchieveGroupData& mission) { return !mission.TableData; });
}

// Loading and saving share this one path: `form` fills or stores each field by reference. The keys
// are the format of saved accounts, so a renamed key no longer finds its old value.
void SchoolData::Keep(SaveForm& form)
{
	form.Number("SchoolData_SchoolUID", SchoolUID);
	form.Time("SchoolData_SchoolCreateTime", CreateTime);
	form.Number("SchoolData_SchoolLevel", SchoolLevel);
	form.Number("SchoolData_SchoolExp", SchoolExp);
	form.Amount("SchoolData_ManagementGoods", ManagementGoods);
	form.Text("SchoolData_SchoolName", SchoolName);
	form.Text("SchoolData_SchoolTag", SchoolTag);
	form.Number("SchoolData_Language", Language);
	form.Number("SchoolData_JoinType", JoinType);
	form.Number("SchoolData_RankLimit", RankLimit);
	form.Text("SchoolData_IntroDesc", IntroDesc);
	form.Text("SchoolData_NoticeDesc", NoticeDesc);
	SchoolMark.Keep(form);

	form.Count("SchoolData_NowMember", MemberList);
	KeepMembers(form, "SchoolMemberData", MemberList);
	form.Count("SchoolData_JoinWaitMemberCount", JoinWaitMemberList);
	KeepMembers(form, "SchoolJoinWaitMemberData", JoinWaitMemberList);
	// The two counters have no entries of their own. What is stored under SchoolData_NowMember is
	// the length of MemberList, so loading derives both from the lists.
	if (form.IsLoading())
	{
		NowMember = static_cast<int>(MemberList.size());
		JoinWaitMemberCount = static_cast<int>(JoinWaitMemberList.size());
	}

	for (size_t i = 0; i < DepartmentTopLevel.size(); i++)
	{
		form.Number(Format("DepartmentTopLevel_{0}", i), DepartmentTopLevel[i]);
		form.Number(Format("DepartmentTotalLevel_{0}", i), DepartmentTotalLevel[i]);
	}
	form.Time("SchoolData_RaidRewardTime", RaidRewardTime);
	form.Number("SchoolData_ RaidPrevDmg", RaidPrevTotalDmg); // with a blank: accounts have been saved so
	form.Number("SchoolData_ RaidTotalDmg", RaidNowTotalDmg);
	form.Count("SchoolData_RaidRankCount", RankingList);
	KeepMembers(form, "SchoolRankData", RankingList);
	KeepMissions(form, SchoolAchieveGroupList);
}

// Stored field by field and not through GetPktData, so the cut to 16 bits does not apply here.
void SchoolMarkData::Keep(SaveForm& form)
{
	form.Number("SchoolMarkData_FrameID", FrameID);
	form.AnyFlag("SchoolMarkData_ShowCustom", ShowCustom);
	form.Number("SchoolMarkData_CustomImageID", CustomImageID);
	form.Decimal("SchoolMarkData_CustomPosX", CustomPosX);
	form.Decimal("SchoolMarkData_CustomPosY", CustomPosY);
	form.Decimal("SchoolMarkData_CustomRot", CustomRot);
	form.Decimal("SchoolMarkData_CustomScale", CustomScale);
}

void SchoolMemberData::Keep(SaveForm& form, std::string_view owner, int index)
{
	// The index stands before the field name here, as in "SchoolMemberData_2_UserUID". The other
	// list entries put it last.
	const std::string place = Format("{0}_{1}_", owner, index);
	form.Number(place + "MemberType", MemberType);
	form.Number(place + "SchoolExp", SchoolExp);
	form.Number(place + "UserUID", UserUID);
	form.Number(place + "UserMarkID", UserMarkID);
	form.Number(place + "UserMainCharID", UserMainCharID);
	form.Number(place + "UserLevel", UserLevel);
	form.Text(place + "UserName", UserName);
	form.Time(place + "JoinTime", JoinTime);
	form.Time(place + "LastLoginTime", LastLoginTime);
	form.Number(place + "SchoolAchvPT", SchoolAchvPT);
	for (size_t i = 0; i < DepartmentLevels.size(); i++)
		form.Number(Format("{0}DepartmentLevels_{1}", place, i), DepartmentLevels[i]);
}

// The index comes last: the first in the ranking has "SchoolRankData_UserUID_0".
void SchoolRaidUserData::Keep(SaveForm& form, std::string_view owner, int index)
{
	form.Number(Format("{0}_UserUID_{1}", owner, index), UserUID);
	form.Number(Format("{0}_UserMarkID_{1}", owner, index), UserMarkID);
	form.Number(Format("{0}_UserMainCharID_{1}", owner, index), UserMainCharID);
	form.Text(Format("{0}_UserName_{1}", owner, index), UserName);
	form.Number(Format("{0}_RaidDmg_{1}", owner, index), RaidDmg);
}

void SchoolChatData::Keep(SaveForm& form, std::string_view owner, int index)
{
	form.Number(Format("{0}_ChatID_{1}", owner, index), ChatUID);
	form.Number(Format("{0}_ChatType_{1}", owner, index), ChatType);
	// The sender shares the owner and index of the line, so the field names used here and in
	// SchoolChatMemberData::Keep must stay distinct.
	MemberData.Keep(form, owner, index);
	form.Time(Format("{0}_SendTime_{1}", owner, index), SendTime);
	form.Text(Format("{0}_Text_{1}", owner, index), Text);
	form.Number(Format("{0}_EmoteIcon_{1}", owner, index), ValueID);
	form.Count(Format("{0}_HeartMemberData_{1}_count", owner, index), HeartMemberList);
	KeepMembers(form, Format("{0}_HeartMemberData_{1}", owner, index), HeartMemberList);
}

void SchoolChatMemberData::Keep(SaveForm& form, std::string_view owner, int index)
{
	form.Number(Format("{0}_MemberType_{1}", owner, index), MemberType);
	form.Number(Format("{0}_UserUID_{1}", owner, index), UserUID);
	form.Number(Format("{0}_UserMarkID_{1}", owner, index), UserMarkID);
	form.Number(Format("{0}_UserMainCharID_{1}", owner, index), UserMainCharID);
	form.Text(Format("{0}_UserName_{1}", owner, index), UserName);
}
