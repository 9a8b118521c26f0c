/*
 * Looks up emblem rows and draws a school's mark, a frame with an optional picture under a mask. A
 * mark stores the picture's place as a fraction of its scaled longer side, and SetEmblemCenter and
 * GetEmblemCenter convert between that and a centre in the mask's units. UISchoolMarkListSlot
 * turns the centre and scale into the terms of MaskTextureData, and the preset slot draws its mark
 * through it.
 */
#include "game/ui/school/emblem/EmblemSlots.h"

#include "game/rules/Pictures.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/MaskTextureData.h"

const SchoolEmblemRow* FindEmblem(const GameInfo& info, int tableId)
{
	return info.GameClientTable->FindSchoolEmblem([tableId](const SchoolEmblemRow& row) { return row.TableID == tableId; });
}

std::vector<const SchoolEmblemRow*> GetEmblems(const GameInfo& info, eEmblemGroup group)
{
	// The pointers lead to the table's own rows, not to copies.
	return info.GameClientTable->FindAllSchoolEmblem(
		[group](const SchoolEmblemRow& row) { return row.GroupID == static_cast<int>(group); });
}

// A scale of zero or less counts as 1, which also keeps the divisions below from using it.
static float ScaleOf(const SchoolMarkData& mark) { return mark.CustomScale > 0 ? mark.CustomScale : 1; }

static float SideOf(const SchoolMarkData& mark, const Vec2& picture) { return std::max(picture.x, picture.y) * ScaleOf(mark); }

void SetEmblemCenter(SchoolMarkData& mark, const Vec2& center, const Vec2& picture, const Vec2& mask)
{
	// The exact inverse of GetEmblemCenter. A 200 x 100 picture at scale 1.5 has a side of 300;
	// with a 100 x 100 mask, the centre (10, -20) gives 0.5 - 60 / 300 = 0.3 and 0.5 - 30 / 300 =
	// 0.4. The scale enters the result, so it has to be set first, and changing it later moves the
	// centre.
	const Vec2 start = 0.5f - (mask * 0.5f + center) / SideOf(mark, picture);
	mark.CustomPosX = start.x;
	mark.CustomPosY = start.y;
}

Vec2 GetEmblemCenter(const SchoolMarkData& mark, const Vec2& picture, const Vec2& mask)
{
	return (0.5f - Vec2(mark.CustomPosX, mark.CustomPosY)) * SideOf(mark, picture) - mask * 0.5f;
}

void UISchoolMarkListSlot::UpdateSlot(const SchoolMarkData& mark)
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolEmblemRow* frame = FindEmblem(info, mark.FrameID);
	// An unknown frame id falls back to a default row; if that is missing too, the frame is drawn
	// with no texture.
	if (!frame)
		frame = info.GameClientTable->FindSchoolEmblem(static_cast<int>(eEmblemGroup::Frame));
	ShowTexture(kFrameTex, frame ? std::string_view(frame->Icon) : "");

	const SchoolEmblemRow* custom = mark.ShowCustom ? FindEmblem(info, mark.CustomImageID) : nullptr;
	MaskTextureData masked{ custom ? LoadTexture(custom->Icon) : nullptr, LoadTexture(GetMaskingTexture(kEmblemMask)) };
	::SetActive(kCustomMarkTex, masked.IsAvailable());
	kGroundObj->SetActive(masked.IsAvailable());
	// The sizes below are read through the textures, so this return has to come first.
	if (!masked.IsAvailable())
		return;
	// An emblem's scale 1 is the picture's own size; that of MaskTextureData just covers the mask.
	const Vec2 picture = masked.texture->Size(), mask = masked.maskTexture->Size();
	// A 50 x 100 picture needs a factor of 2 to cover a 100 x 100 mask, so the emblem scale 1.5
	// becomes 0.75, and the picture is still drawn at 75 x 150.
	masked.scale = ScaleOf(mark) / std::max(mask.x / picture.x, mask.y / picture.y);
	// The offset is a fraction of the drawn picture, with x reversed: at 75 x 150, the centre (15,
	// 30) becomes (-0.2, 0.2).
	masked.offset = GetEmblemCenter(mark, picture, mask) * Vec2(-1, 1) / (picture * ScaleOf(mark));
	masked.rotation = mark.CustomRot;
	masked.ApplyTo(*kCustomMarkTex);
}

void UISchoolMarkPresetSlot::UpdateSlot(int index, const SchoolMarkData& mark, bool isSelected, std::function<void(int)> callBack)
{
	// The index and the callback are replaced together with the mark, so a reused slot does not
	// keep those of an earlier one.
	_index = index;
	_callBack = std::move(callBack);
	kMarkSlot->UpdateSlot(mark);
	kSelSpr->SetActive(isSelected);
}

void UISchoolMarkCustomListSlot::UpdateSlot(
	const SchoolEmblemRow& row, bool isSelected, std::function<void(const SchoolEmblemRow&)> callBack)
{
	// Only the address is kept, so the row has to outlive the slot, as the rows from GetEmblems
	// do.
	_tableData = &row;
	_callBack = std::move(callBack);
	ShowTexture(kMainTex, row.Icon);
	kSelectObj->SetActive(isSelected);
}
