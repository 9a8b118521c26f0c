#include "game/characters/model/FaceController.h"

#include "engine/scene/World.h"

#include <limits>

static constexpr float kForever = std::numeric_limits<float>::infinity();
static constexpr float kBlinkSeconds = 0.18f;
static constexpr float kNarrowed = 0.17f; // share of a lid's way to the closed eye that a stern look has taken already
static constexpr float kSyllableSeconds = 0.14f;
static constexpr float kFaceQuickness = 22; // shares of the remaining way each second
static constexpr std::string_view kVowels[] = { "MouthA", "MouthI", "MouthU", "MouthE", "MouthO" };

void FaceController::Bind()
{
	if (std::exchange(_isBound, true))
		return;
	_untilBlink = _random.Float(1, 4.5f); // who appears together does not blink together
	for (SkinnedRenderer* mesh : Owner().FindAllInTree<SkinnedRenderer>(true))
		for (std::size_t i = 0; i < mesh->BlendShapeCount(); ++i)
			_shapes.push_back({ mesh, static_cast<int>(i), mesh->BlendShapeName(i) });
}

void FaceController::SetExpression(std::initializer_list<std::string_view> shapes, float seconds)
{
	Bind();
	for (Shape& shape : _shapes)
		shape.target = std::ranges::count(shapes, shape.name) > 0 ? 100 : 0;
	_expressionLeft = seconds;
}

void FaceController::Smile(float seconds) { SetExpression({ "FaceSmile", "MouthSmile" }, seconds); }

void FaceController::Wince(float seconds) { SetExpression({ "Blink", "FaceSad", "MouthPanic" }, seconds); }

void FaceController::Play(eFaceAnimation expression)
{
	using enum eFaceAnimation;
	std::string_view name = EnumName(expression);
	if (name.starts_with("Face") || name.starts_with("Mouth"))
	{
		// A face brings the mouth of the same mood. Second variants share the first one's shapes.
		const bool isFace = name.starts_with("Face");
		name.remove_prefix(isFace ? 4 : 5);
		const std::string mood(name.substr(0, name.find('0')));
		SetExpression({ isFace ? "Face" + mood : "", "Mouth" + mood }, kForever);
	}
	else if (name.starts_with("Touch") || name.starts_with("Accept") || name.starts_with("Win") || expression == Enter01)
		Smile();
	else if (expression == Curious)
		SetExpression({ "FaceSurprise", "MouthO" }, kForever);
	else if (expression == Stretching || expression == Boring)
		SetExpression({ "Blink", "MouthO" }, 1.2f);
	else
		SetExpression({}, 0);
}

float FaceController::Blink(float seconds)
{
	// Eyes that a clip or an expression has just closed need no blink.
	const bool areClosed = std::ranges::any_of(_shapes, [](const Shape& shape) {
		return (shape.name == "Blink" || shape.name == "FaceSmile") && std::max(shape.under, shape.weight) > 30;
	});
	_untilBlink -= seconds;
	if (areClosed || _untilBlink < -kBlinkSeconds)
		_untilBlink = _random.Float(2.5f, 4.5f);
	return _untilBlink < 0 ? std::min(130 * std::sin(-_untilBlink / kBlinkSeconds * kPi), 100.0f) : 0;
}

std::string_view FaceController::Vowel(float seconds, float& open)
{
	if (_talkLeft <= 0)
		return {};
	_talkLeft -= seconds;
	_syllable += seconds / kSyllableSeconds;
	if (_syllable >= 1)
	{
		_syllable = 0;
		_vowel = _random.Range(0, std::ssize(kVowels));
	}
	open = 85 * std::sin(_syllable * kPi);
	return kVowels[_vowel];
}

void FaceController::Show(float seconds)
{
	Bind();
	_expressionLeft -= seconds;
	const float share = 1 - std::exp(-kFaceQuickness * seconds);
	float strength = 0;
	for (Shape& shape : _shapes)
	{
		const float target = _expressionLeft > 0 ? shape.target : 0;
		shape.under = shape.mesh ? shape.mesh->BlendShapeWeight(shape.index) : 0;
		shape.weight = std::abs(target - shape.weight) < 1 ? target : Blend(shape.weight, target, share);
		strength = std::max(strength, shape.weight / 100);
	}
	const float blink = Blink(seconds);
	float open = 0;
	const std::string_view vowel = Vowel(seconds, open);
	// Shapes add up, so the clip's own expression and a talking mouth make room instead of stacking.
	const auto weightOf = [strength](const Shape& shape) { return std::max(shape.under * (1 - strength), shape.weight); };
	float narrowed = 0;
	for (const Shape& shape : _shapes)
		if (shape.name == "FaceSerious" || shape.name == "FaceShy" || shape.name == "FaceAngry")
			narrowed = std::max(narrowed, weightOf(shape) / 100);
	for (const Shape& shape : _shapes)
	{
		float weight = weightOf(shape);
		if (shape.name == "Blink") // further, the lashes would sink into the cheek
			weight = std::max(weight, blink) * (1 - kNarrowed * std::min(narrowed, 1.0f));
		else if (shape.name.starts_with("Mouth"))
			weight = shape.name == vowel ? open : weight * (1 - open / 100);
		if (shape.mesh && weight != shape.under)
			shape.mesh->SetBlendShapeWeight(shape.index, weight);
	}
}

void FaceController::OnFrame()
{
	// Clips write only the shapes that they use; the others must not keep last frame's overlay.
	if (std::exchange(_isShown, false))
		for (const Shape& shape : _shapes)
			if (shape.mesh && shape.mesh->BlendShapeWeight(shape.index) != shape.under)
				shape.mesh->SetBlendShapeWeight(shape.index, shape.under);
}

void FaceController::OnLateFrame()
{
	Show(GetWorld().FrameTime());
	_isShown = true;
}
