/*
 * Both parts act on a widget of their own object, found by type each time.
 */
#include "game/ui/common/widgets/WindowParts.h"

#include "game/ui/lobby/profile/UserMarks.h"

void ProfilePupil::OnActivated()
{
	const GameInfo& info = GameInfo::Instance();
	const int mark = info.UserData.UserMainCharID;
	Owner().Find<Picture>()->SetPath(isFace ? GetUserMarkFace(info, mark) : GetUserMarkPortrait(info, mark, pose));
}

void TextBubble::Fit()
{
	// By default a text of 300 by 40 gives 348 by 80.
	const Vec2 size = glm::clamp(words->PrintedSize() + margin * 2.0f, least, most);
	Owner().Find<Widget>()->SetSize(static_cast<int>(std::ceil(size.x)), static_cast<int>(std::ceil(size.y)));
}
