/*
 * Fills the rows of the school chat and works out how high each line becomes. A chat row picks one
 * of two message units or a system label; the unit then builds header, bubble and hearts from the
 * top down, each step handing on the depth it has reached. The final depth is the row height,
 * which the popup stores for its list, so a change to a size here also moves the rows there. The
 * free functions at the top decide what an event line is about and whether an emoticon is locked,
 * and the popup calls some of them as well.
 */
#include "game/ui/school/chat/ChatSlots.h"

#include "engine/core/Text.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/SchoolCommon.h"

using enum eSchoolChatType;

static constexpr float kHeaderHeight = 28, kPortraitHeight = 64, kHeartsHeight = 52;

static std::string EmoticonTexture(const SchoolChatEmoticonRow& row) { return "Icon/Emoticon/" + row.Icon.Str(); }

bool HasHeartOf(const SchoolChatData& line, int64_t userUID)
{
	return std::ranges::count(line.HeartMemberList, userUID, &SchoolChatMemberData::UserUID) > 0;
}

bool IsEmoticonLocked(const GameInfo& info, const SchoolChatEmoticonRow& row)
{
	// IDs below the configured end are open to everyone: with an end of 100, emoticon 99 is free
	// and 100 needs an entry in the player's book.
	return row.ID >= info.GameConfig.SchoolChatFreeEndID && !info.CheckBook(eREWARDTYPE::EMOTICON, row.ID);
}

const StoreRow* FindEmoticonProduct(const GameInfo& info, int emoticonId)
{
	return info.GameTable->FindStore(
		[=](const StoreRow& row) { return row.ProductType == eREWARDTYPE::EMOTICON && row.ProductIndex == emoticonId; });
}

// Events --------------------------------------------------------------------------------------------------------------

static int SubjectOf(const SchoolChatData& line)
{
	// The subject of an event travels as a number in the line's text. The result of the parse is
	// not looked at; the table lookups decide, by giving null, that there is no such subject.
	int id = 0;
	TryParseInt(line.Text, id);
	return id;
}

const UnitRow* FindChatEventUnit(const GameInfo& info, const SchoolChatData& line)
{
	// The event number tells which table the ID belongs to. Without this test the ID of a core
	// could match a unit that happens to have the same number.
	const bool isAboutUnit = line.ValueID >= eChatValueIDType::ChatType_5 && line.ValueID <= eChatValueIDType::ChatType_8;
	return line.ChatType == CLUB_EVENT && isAboutUnit ? info.GameTable->FindUnit(SubjectOf(line)) : nullptr;
}

std::string GetChatEventText(const GameInfo& info, const SchoolChatData& line)
{
	constexpr int kLastSetPart = 6; // accessories have a weekday in place of a set
	const SchoolChatEventRow* event =
		info.GameTable->FindSchoolChatEvent([&line](const SchoolChatEventRow& row) { return row.ID == line.ValueID; });
	if (!event)
		return {};
	if (line.ValueID <= eChatValueIDType::ChatType_4)
		return Text(event->Desc);
	// A unit event whose unit is not in the table falls through: it is no core event either, so
	// core stays null and the result is empty.
	if (const UnitRow* unit = FindChatEventUnit(info, line))
		return Text(event->Desc, Text(unit->Name), Text(EnumName(unit->Rarity)));
	const bool isAboutCore = line.ValueID >= eChatValueIDType::ChatType_9 && line.ValueID <= eChatValueIDType::ChatType_11;
	const ArtifactsRow* core = isAboutCore ? info.GameTable->FindArtifacts(SubjectOf(line)) : nullptr;
	if (!core)
		return {};
	// Parts up to 6 put the name of their set into the text, parts from 7 on their disposition.
	if (static_cast<int>(core->Parts) > kLastSetPart)
		return Text(event->Desc, Text(core->Name), Text(EnumName(core->Disposition)));
	const ArtifactsSetRow* set = info.GameTable->FindArtifactsSet(core->SetID);
	// A core without a known set still gets its line, with an empty second argument.
	return Text(event->Desc, Text(core->Name), set ? Text(set->Name) : "");
}

// Lines ---------------------------------------------------------------------------------------------------------------

void UISchoolHeartListSlot::UpdateSlot(const SchoolChatMemberData& member)
{
	const UserMarkRow* mark = GameInfo::Instance().GameTable->FindUserMark(member.UserMainCharID);
	ShowTexture(kMarkTex, mark && mark->GroupID == eREWARDTYPE::UNIT ? GetUnitIconTexture(mark->Image) : "");
}

// Halved heights and printed widths can be fractions, so positions are rounded to whole units.
static void MoveTo(Object& object, float x, float y) { object.SetLocalPosition({ std::round(x), std::round(y), 0 }); }

void UIChatUnit::SetData(const SchoolChatData& data, ChatCallBack like, ChatCallBack click)
{
	const GameInfo& info = GameInfo::Instance();
	// The copy comes first because ShowHeader and ShowHearts read it, and because the buttons hand
	// it on long after this call.
	_data = data;
	_likeCallBack = std::move(like);
	_chatCallBack = std::move(click);
	ShowHeader();

	const auto* emoticon =
		data.ChatType == EMOTICON ? info.GameClientTable->FindSchoolChatEmoticon(static_cast<int>(data.ValueID)) : nullptr;
	ShowTexture(kEmoticon, emoticon ? EmoticonTexture(*emoticon) : "");
	::SetActive(kDescBGSpr, data.ChatType != EMOTICON);
	kLikeRoot->SetActive(data.ChatType == CLUB_EVENT);
	// This is the depth of an emoticon line; a text or event line replaces it with the depth of
	// its bubble.
	float depth = kHeaderHeight + (emoticon ? kEmoticon->Size().y : 0);
	if (data.ChatType == CHAR)
		depth = ShowBubble(ToPrintable(data.Text));
	else if (data.ChatType == CLUB_EVENT)
	{
		const std::string text = GetChatEventText(info, data);
		depth = ShowHearts(ShowBubble(text.empty() ? Text("School_Chat_UnknownEvent") : text));
	}
	// No line is lower than the portrait. An emoticon without a table row reaches only 28 and is
	// raised to 64, while a text at most 26 high gives 28 + 26 + 18 = 72.
	_height = std::max(depth, kPortraitHeight);
}

void UIChatUnit::ShowHeader()
{
	constexpr float kGap = 12;
	const GameInfo& info = GameInfo::Instance();
	const SchoolChatMemberData& member = _data.MemberData;
	const bool hasGrade = member.MemberType == eSchoolMemberType::Member || IsOfficer(member.MemberType);
	kIconListSlot->UpdateSlot(0, member.UserMainCharID, member.UserMarkID);
	kNameLabel->SetText(ToPrintable(member.UserName));
	kClassLabel->SetText(hasGrade ? GetSchoolJoinCondiName(info, member.MemberType) : "");
	kDateLabel->SetText(GetElapseTime(info, eTimeFormatStyle::MaxMinute, _data.SendTime, true));
	float x = 0;
	for (Label* label : { kNameLabel, kClassLabel, kDateLabel })
	{
		// The labels follow each other away from the portrait, and direction mirrors them. A name
		// 80 wide puts the class at 92, and a class 50 wide puts the date at 154; with no class
		// the date moves up to 92.
		MoveTo(label->Owner(), x * direction, label->Owner().LocalPosition().y);
		x += label->Text().empty() ? 0 : label->PrintedSize().x + kGap;
	}
}

float UIChatUnit::ShowBubble(const std::string& text)
{
	constexpr Vec2 kPadding{ 16, 9 };
	kDescLabel->SetText(text);
	// The label is measured after its text is set. The lower limit of 16 by 26 plus padding on
	// both sides keeps even a tiny text in a bubble of 48 by 44.
	const Vec2 size = glm::ceil(glm::max(kDescLabel->Size(), Vec2(16, 26)) + 2.0f * kPadding);
	kDescBGSpr->SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
	// A bubble 200 wide that grows to the left has its text at 16 - 200 = -184, which keeps the
	// padding at its left edge.
	MoveTo(kDescLabel->Owner(), direction > 0 ? kPadding.x : kPadding.x - size.x, -kPadding.y);
	return kHeaderHeight + size.y;
}

float UIChatUnit::ShowHearts(float top)
{
	const auto& hearts = _data.HeartMemberList;
	MoveTo(*kLikeRoot, 0, -top);
	kLikeOnSpr->SetActive(HasHeartOf(_data, GameInfo::Instance().UserData.UUID));
	kNoLikeSpr->SetActive(hearts.empty());
	FillRows(kHeartMemberSlotList, hearts.size(), [&](UISchoolHeartListSlot& slot, size_t i) { slot.UpdateSlot(hearts[i]); });
	kLikeGrid->Reposition();
	// The room is the same for no hearts and for many, which lets the popup keep a measured height
	// when the hearts change.
	return top + kHeartsHeight;
}

float UIChatListSlot::UpdateSlot(const SchoolChatData& data, ChatCallBack like, ChatCallBack click)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isMessage = data.ChatType == CHAR || data.ChatType == CLUB_EVENT || data.ChatType == EMOTICON;
	// Stays null for system lines and unknown types. Both units are switched below, as a reused
	// row may have shown the other one before.
	UIChatUnit* unit = !isMessage ? nullptr : data.MemberData.UserUID == info.UserData.UUID ? kMyChatUnit : kOtherChatUnit;
	const auto* system = data.ChatType == SYSTEM ? info.GameTable->FindSchoolChatSystem(static_cast<int>(data.ValueID)) : nullptr;
	kMyChatUnit->SetActive(unit == kMyChatUnit);
	kOtherChatUnit->SetActive(unit == kOtherChatUnit);
	::SetActive(kSystemLabel, system != nullptr);
	float height = 0;
	if (unit)
	{
		unit->SetData(data, std::move(like), std::move(click));
		height = unit->Height();
	}
	else if (system)
	{
		kSystemLabel->SetText(Text(system->Desc, ToArgument(data.Text)));
		height = kSystemLabel->Size().y;
	}
	MoveTo(*kContent, 0, height / 2);
	return height;
}

void UIEmoteListSlot::UpdateSlot(const SchoolChatEmoticonRow& row, CallBack callback)
{
	const GameInfo& info = GameInfo::Instance();
	// Only the address is kept, so the row must live as long as the slot can be tapped.
	_data = &row;
	_callback = std::move(callback);
	_isLock = IsEmoticonLocked(info, row);
	ShowTexture(kIconTex, EmoticonTexture(row));
	kLockObj->SetActive(_isLock);
	const StoreRow* product = _isLock ? FindEmoticonProduct(info, row.ID) : nullptr;
	kGoodsUnit->SetActive(product != nullptr);
	if (product)
		kGoodsUnit->InitUnit(static_cast<int>(product->PurchaseType), product->PurchaseIndex, product->PurchaseValue);
}
