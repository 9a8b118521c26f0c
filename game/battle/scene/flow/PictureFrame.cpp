#include "game/battle/scene/flow/PictureFrame.h"

#include "engine/render/Camera.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"

#include <cfloat>

static constexpr Vec2 kDesign{ 1280, 720 };
// What the panels cover at each edge, in design units.
static constexpr float kTurnList = 116, kTeamBars = 150, kSwitches = 80, kMargin = 24;
static constexpr float kBossBar = 124;
static constexpr float kHalfWidth = 0.35f; // of a pupil, in metres
static constexpr float kPupilsHeight = 1.6f;
static constexpr float kNearest = 0.5f;
static constexpr float kFarthestStep = 5;

namespace
{
/// One axis of the picture: where the camera may stand for all points to lie between two slopes of its view.
struct Axis
{
	float low, high; // tangents of the free part's edges

	struct Point
	{
		float place, depth, size;
	};
	std::vector<Point> points;

	/// Least distance to draw back, so that everything fits.
	float Retreat() const
	{
		float retreat = 0;
		for (const Point& first : points)
			for (const Point& last : points)
				retreat = std::max(retreat,
					(last.place + last.size - first.place + first.size + low * first.depth - high * last.depth) / (high - low));
		return retreat;
	}
	float Shift(float retreat) const
	{
		float least = -FLT_MAX, most = FLT_MAX;
		for (const Point& point : points)
		{
			most = std::min(most, point.place - point.size - low * (point.depth + retreat));
			least = std::max(least, point.place + point.size - high * (point.depth + retreat));
		}
		return least > most ? (least + most) / 2 : std::clamp(0.0f, least, most);
	}
};
} // namespace

Lens Lens::Of(const Camera& camera)
{
	return { camera.Owner().Position(), camera.Owner().Rotation(), camera.fieldOfView, camera.Aspect() };
}

/// The window in design units. The HUD fits its design into any, and has room to spare on one axis.
static Vec2 ScreenOf(const Lens& lens)
{
	return lens.aspect > kDesign.x / kDesign.y ? Vec2(kDesign.y * lens.aspect, kDesign.y)
											   : Vec2(kDesign.x, kDesign.x / lens.aspect);
}

/// Of the picture at a metre's distance, in metres.
static float UnitOf(const Lens& lens) { return 2 * std::tan(ToRadians(lens.fieldOfView) / 2) / ScreenOf(lens).y; }

/// A lunge may put one foot nearer to the camera, and so lower in the picture.
static std::array<Vec3, 2> EndsOf(const FramedFigure& figure, const Lens& lens)
{
	const Vec3 towardsCamera = Normalized((lens.position - figure.feet) * Vec3(1, 0, 1));
	return { figure.feet + towardsCamera * figure.halfWidth, figure.feet + kUp * figure.height };
}

FramedFigure FigureOf(const BattleUnit& unit, const Vec3& feet)
{
	const UnitCustomInfo* info = unit.UnitInfo();
	return { { feet.x, unit.StartPos.y, feet.z }, info != nullptr ? info->Height : kPupilsHeight,
		info != nullptr ? std::max(info->Width, kHalfWidth) : kHalfWidth, unit.IsBoss };
}

FramedFigure FigureOf(const BattleUnit& unit) { return FigureOf(unit, unit.Position()); }

bool IsWhole(const Lens& lens, const FramedFigure& figure)
{
	const Vec2 edge = ScreenOf(lens) / 2.0f;
	return std::ranges::all_of(EndsOf(figure, lens), [&](const Vec3& end) {
		const Vec3 seen = glm::conjugate(lens.rotation) * (end - lens.position);
		const Vec2 place = Vec2(seen) / (std::max(seen.z, kNearest) * UnitOf(lens));
		const float width = figure.halfWidth / (std::max(seen.z, kNearest) * UnitOf(lens));
		return seen.z > kNearest && place.x - width > kTurnList - kMargin - edge.x && place.x + width < edge.x &&
			place.y > kTeamBars - kMargin - edge.y && place.y < edge.y - (figure.isUnderBossBar ? kBossBar - kMargin : 0);
	});
}

Vec3 StepToFrame(const Lens& lens, const std::vector<FramedFigure>& figures)
{
	const bool hasBossBar = std::ranges::any_of(figures, &FramedFigure::isUnderBossBar);
	return StepToFrame(lens, figures, { kTurnList, kMargin, kTeamBars, hasBossBar ? kBossBar : kSwitches });
}

Vec3 StepToFrame(const Lens& lens, const std::vector<FramedFigure>& figures, const Margins& covered)
{
	const Vec2 half = ScreenOf(lens) / 2.0f;
	const float perUnit = UnitOf(lens);
	Axis across{ (covered.left - half.x) * perUnit, (half.x - covered.right) * perUnit, {} };
	Axis upwards{ (covered.bottom - half.y) * perUnit, (half.y - covered.top) * perUnit, {} };

	const Quat toView = glm::conjugate(lens.rotation);
	for (const FramedFigure& figure : figures)
		for (const Vec3& end : EndsOf(figure, lens))
		{
			const Vec3 seen = toView * (end - lens.position);
			if (seen.z < kNearest)
				continue;
			across.points.push_back({ seen.x, seen.z, figure.halfWidth });
			upwards.points.push_back({ seen.y, seen.z, 0 });
		}
	if (across.points.empty())
		return Vec3(0);
	const float retreat = std::min(std::max(across.Retreat(), upwards.Retreat()), kFarthestStep);
	return lens.rotation * Vec3(across.Shift(retreat), upwards.Shift(retreat), -retreat);
}

bool Covers(const Lens& lens, const FramedFigure& front, const FramedFigure& other)
{
	const Vec3 sight = other.feet + kUp * (other.height / 2) - lens.position;
	const Vec3 way = sight * Vec3(1, 0, 1);
	const float share = dot(front.feet - lens.position, way) / dot(way, way); // of the way to the other
	const Vec3 passed = lens.position + sight * share - front.feet;
	return share > 0 && share < 1 && passed.y > 0 && passed.y < front.height &&
		glm::length(passed * Vec3(1, 0, 1)) < front.halfWidth + other.halfWidth * share;
}
