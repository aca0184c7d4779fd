#include "Platform/reports/PageBlock.h"

void TPageBlock::Add(const TPageBlock& Other, QPointF At)
{
    const auto AddAll = [At](auto& Ours, const auto& Theirs) {
        for (const auto& Item : Theirs) {
            Ours.push_back(Item);
            Ours.back().Place.translate(At);
        }
    };
    AddAll(Texts, Other.Texts);
    AddAll(Shapes, Other.Shapes);
    AddAll(Pictures, Other.Pictures);
    Height = qMax(Height, At.y() + Other.Height);
}
