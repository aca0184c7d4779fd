#include "Platform/reports/ReportPages.h"

#include <algorithm>

namespace {

// A block that no page can hold, as the part that fits and the rest: its texts go on where the page ended.
std::pair<TPageBlockPtr, TPageBlockPtr> Split(const TPageBlock& Block, qreal Height, const TReportFont& Font)
{
    auto First = std::make_shared<TPageBlock>(Block), Rest = std::make_shared<TPageBlock>(Block);
    First->KeepWithNext = Rest->StartsPage = Rest->StartsCount = false;
    First->Height = Height;
    Rest->Height = 0;
    for (size_t At = 0; At < Block.Texts.size(); ++At) {
        const TPageText& Whole = Block.Texts[At];
        const QStringList Lines = Whole.Text.split('\n');
        const qreal Line = Font.LineHeight(Whole.Letters);
        const auto Least = static_cast<qsizetype>(Whole.Place.top() < Height); // else it would never end
        const auto Fitting =
            std::clamp(static_cast<qsizetype>((Height - Whole.Place.top()) / Line), Least, Lines.size());
        First->Texts[At].Text = Lines.mid(0, Fitting).join('\n');
        Rest->Texts[At].Text = Lines.mid(Fitting).join('\n');
        Rest->Texts[At].Place.moveTop(qMax(Whole.Place.top() - Height, 0.6));
        if (Fitting < Lines.size())
            Rest->Height = qMax(Rest->Height, Rest->Texts[At].Place.top() +
                                                  static_cast<qreal>(Lines.size() - Fitting) * Line);
    }
    for (auto* Part : {First.get(), Rest.get()})
        for (TPageShape& Shape : Part->Shapes)
            if (Shape.Kind != TPageShape::Line || Shape.Place.width() == 0)
                Shape.Place.setHeight(qMin(Shape.Place.height(), Part->Height));
            else
                Shape.Place.moveTop(qMin(Shape.Place.top(), Part->Height));
    Rest->Pictures.clear();
    return {First, Rest};
}

} // namespace

TReportPages::TReportPages(std::shared_ptr<const TReportLayout> Layout, const TReportData& Data,
                           bool ForMatrixPrinter)
    : FLayout(std::move(Layout)),
      FData(Data),
      FFont(FLayout->FontFamily, ForMatrixPrinter),
      FRoom(FLayout->Paper.paintRect(QPageLayout::Millimeter))
{
    FData.OnVariable = [this, Ask = Data.OnVariable](const QString& Name, QVariant& Value) {
        const auto Default = FLayout->Variables.find(Name);
        const bool IsKnown = Ask && Ask(Name, Value);
        if (Default != FLayout->Variables.end() && (!IsKnown || !Value.isValid()))
            Value = *Default;
        return IsKnown || Default != FLayout->Variables.end();
    };
    for (const TReportLayout::TTitle& Each : FLayout->Titles)
        if (Title.isEmpty() && Each.When.Holds(FScope))
            Title = Each.Text.Print(FScope).Text;
    FFlow = std::make_unique<TReportFlow>(FLayout->Parts, FScope, FFont, FLayout->Letters, FRoom.size());
}

QStringList TReportPages::Missing() const
{
    QStringList Names(FScope.Missing.begin(), FScope.Missing.end());
    Names.sort();
    return Names;
}

const TPrintedPage* TReportPages::Page(int Index)
{
    while (Index >= Known() && MakeNext())
        ;
    return Index < Known() ? &FPages[static_cast<size_t>(Index)] : nullptr;
}

int TReportPages::Count()
{
    while (MakeNext())
        ;
    return Known();
}

QString TReportPages::CountText(const TPrintedPage& Page) const
{
    if (!IsComplete())
        return "…";
    return QString::number(std::count_if(FPages.begin(), FPages.end(),
                                         [&](const TPrintedPage& Each) { return Each.First == Page.First; }));
}

TPageBlock TReportPages::Furniture(const TReportParts& Parts)
{
    TPageBlock Block = FFlow->Whole(Parts, FRoom.width());
    Block.Role = TPageBlock::Furniture;
    return Block;
}

bool TReportPages::ReadGroup()
{
    if (!FGroup.empty())
        return true;
    do {
        if (!FAhead)
            FAhead = FFlow->Next();
        if (!FAhead || (FAhead->StartsPage && !FGroup.empty()))
            break;
        FGroup.push_back(std::move(FAhead));
    } while (FGroup.back()->KeepWithNext);
    return !FGroup.empty();
}

bool TReportPages::MakeNext()
{
    if (FFailure)
        std::rethrow_exception(FFailure);
    try {
        return FFlow && Make();
    } catch (...) {
        FFailure = std::current_exception();
        throw;
    }
}

bool TReportPages::Make()
{
    const bool IsNew = FPages.empty() || (!FGroup.empty() && FGroup.front()->StartsCount);
    TPrintedPage Page{{}, IsNew ? Known() : FPages.back().First};
    FScope.Page = Known() + 1 - Page.First;
    qreal Top = FRoom.top();
    const auto Place = [&](TPageBlockPtr Block) {
        const qreal Height = Block->Height;
        if (Height > 0)
            Page.Blocks.push_back({{FRoom.left(), Top}, std::move(Block)});
        Top += Height;
    };
    if (FScope.Page > 1 && !FLayout->Running.empty()) {
        auto Running = std::make_shared<const TPageBlock>(Furniture(FLayout->Running));
        if (constexpr qreal Most = 20; Running->Height > Most) // a long subtitle is whole on the first page
            Running = Split(*Running, Most, FFont).first;
        Place(Running);
        Top += 1;
    }
    Place(std::make_shared<TPageBlock>(Furniture(FLayout->Top)));
    TPageBlock Foot = Furniture(FLayout->Bottom);
    const qreal Begin = Top, End = FRoom.bottom() - (Foot.Height > 0 ? Foot.Height + 2 : 0) + 0.01;

    bool IsFresh = true;
    qreal First = Top; // below the titles
    while (ReadGroup()) {
        qreal Height = 0;
        for (const TPageBlockPtr& Block : FGroup)
            Height += Block->Height;
        if (!IsFresh && (Top + Height > End || FGroup.front()->StartsPage))
            break;
        if (std::exchange(IsFresh, false)) {
            TBlocks Titles;
            for (TPageBlockPtr Next = FGroup.front()->Above; Next; Next = Next->Above)
                Titles.push_back(Next);
            std::for_each(Titles.rbegin(), Titles.rend(), Place);
            First = Top;
        }
        while (!FGroup.empty() && Top + FGroup.front()->Height <= End) {
            Place(FGroup.front());
            FGroup.erase(FGroup.begin());
        }
        if (!FGroup.empty()) {
            if (Top <= First || FGroup.front()->Height > End - Begin - 20) {
                auto [Fitting, Rest] = Split(*FGroup.front(), qMax(End - Top, 20.0), FFont);
                Place(Fitting);
                FGroup.front() = Rest;
                if (Rest->Height == 0)
                    FGroup.erase(FGroup.begin());
            }
            break;
        }
    }
    if (Foot.Height > 0)
        Page.Blocks.push_back(
            {{FRoom.left(), FRoom.bottom() - Foot.Height}, std::make_shared<TPageBlock>(std::move(Foot))});
    FPages.push_back(std::move(Page));
    if (!ReadGroup())
        FFlow.reset();
    return true;
}
