#pragma once

class World;

/// Teaches the world's assets what moves and sounds: `Load<Figure>("Char/Rina.model")`, `Load<AudioClip>("Sound/UI/1.ogg")`.
/// Components that name clips, controllers, timelines and sounds then find them by address.
void AddAnimationReaders(World& world);
