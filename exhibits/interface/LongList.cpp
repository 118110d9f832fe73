/*
 * Copies the row under itself and numbers the copies from 1. Without a row it makes none, and a
 * copy without a text block stays unnumbered.
 */
#include "exhibits/interface/LongList.h"

#include "engine/World.h"
#include "ui/render/text/UITextBlock.h"

void LongList::WhenCreated()
{
    for (int number = 1; row && number <= count; ++number) {
        const SceneObject& copy = World::Instantiate(*row, &GetTransform());
        if (auto* text = copy.GetComponentInChildren<UITextBlock>())
            text->SetText(fmt::format("Row {}", number));
    }
}

#include "exhibits/interface/LongList.described.h"
