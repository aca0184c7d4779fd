#include "Src/add-ons/PacksAddOn.h"

#include "Platform/values/ProductCode.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SalePacks.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/packs/PackOperations.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/PackScanning.h"
#include "Src/verification/windows/EMVSInfoGUI.h"
#include "Src/verification/windows/PackStatus.h"

namespace {

bool IsVerified(const TSaleLine* Line)
{
    return Line && Line->HasArticle() && Line->Article.EMVS_PRODUCT();
}

class TPacksAddOn : public TSaleAddOn {
public:
    explicit TPacksAddOn(TSaleHost& Host) : FHost(Host)
    {
        auto* Scan = new TAction(
            "acAddGS1Barcode", "Добави баркод за верификация", "Ctrl+1",
            [this] { ScanPack(FHost.CurrentLine()); }, &Host.Window());
        Scan->OnUpdate = [this, Scan] {
            Scan->setEnabled(FHost.IsEditable() && IsVerified(FHost.CurrentLine()));
        };
        Host.Offer(EOfferPlace::LinesMenu, Scan);

        Host.AddLineWidget([this](const std::function<TSaleLine*()>& Line) {
            auto* Buttons = new TEMVSInfoGUI([this, Line] { ScanPack(Line()); },
                                             "Добави баркод за верифициране към позицията (Ctrl+1)");
            FButtons.append({Buttons, Line});
            return Buttons;
        });
        const auto ShowResults = [this] {
            if (IsVerified(FHost.CurrentLine()))
                ShowEMVSPackResults(FHost.CurrentLine()->EMVSInfo);
        };
        Host.AddLineColumn({"EMVS_BARCODES_STATUS", "Вериф.", 6, PackStatusPictures()}, ShowResults);
        Host.AddLineColumn({"EMVS_BARCODES_INFO", "Опак.", 6, Aligned(Qt::AlignCenter)}, ShowResults);
    }

    void Changed() override
    {
        for (const auto& [Buttons, LineOf] : FButtons) {
            if (const TSaleLine* Line = LineOf(); IsVerified(Line))
                Buttons->Refresh(&Line->EMVSInfo, Line->TotalGivenDifferentPacksCount(), FHost.IsEditable());
            else
                Buttons->Refresh(nullptr, 0);
        }
    }

    // The customer would pay twice for a pack that is scanned twice.
    bool AcceptPackCode(const QString& PackCode) override
    {
        const int PackID = FindEMVSPack(TGS1Barcode(PackCode).Product());
        const auto HasIt = [&](const TSaleLine* Line) { return Line->EMVSInfo.FindPack(PackID) != nullptr; };
        if (std::ranges::none_of(FHost.Document().Lines(), HasIt))
            return true;
        ShowWarning("Тази опаковка вече е в продажбата.");
        return false;
    }

    bool AcceptPack(TSaleLine& Line, const QString& PackCode) override { return ScanPack(&Line, PackCode); }

    bool Check() override
    {
        const TSaleDocument& Sale = FHost.Document();
        FAskedFor.clear();
        if (ConfirmMissingPacks(Sale.Lines()))
            return !StaysForPacksSoldElsewhere(Sale.Lines(), Sale.ID());
        for (const TSaleLine* Line : Sale.Lines())
            FAskedFor += QList<int>(MissingPacks(*Line), Line->Article.ID());
        return false;
    }

    // Many scan a missing pack while the question for it still stands there.
    bool IsUnasked(const QString& Code) override
    {
        if (FAskedFor.isEmpty() || ScannedProductCode(Code).isEmpty())
            return true;
        const int ID = ArticleOfCode(Code);
        return !FAskedFor.contains(ID) ||
               std::ranges::none_of(FHost.Document().Lines(), [ID](const TSaleLine* Line) {
                   return Line->Article.ID() == ID && MissingPacks(*Line) > 0;
               });
    }

    bool AfterSave() override
    {
        TSaleDocument& Sale = FHost.Document();
        if (!Sale.HasEMVSItems())
            return true;
        SendEMVSPendingPacks(pdSale, Sale.ID());
        for (TSaleLine* Line : Sale.Lines()) {
            if (Line->EMVSBarcodesCount() > 0)
                Line->EMVSInfo.LoadFromDB(Line->Parts().first()->ID);
            NoteSupplied(*Line);
        }
        FHost.Refresh();
        if (FStayedForWarnings || !Sale.HasFailedEMVSPacks())
            return true;
        FStayedForWarnings = StaysForFailedPacks(Sale.Lines());
        return !FStayedForWarnings;
    }

    bool AfterReceipt() override
    {
        QList<TSaleLine*> Scanned;
        for (TSaleLine* Line : FHost.Document().Lines()) {
            const qsizetype Before = FSupplied.size();
            for (const TEMVSPackInfo& Pack : Line->EMVSInfo.Packs())
                FSupplied.removeOne(Pack.PackID);
            if (FSupplied.size() < Before)
                Scanned += Line;
        }
        WarnOfSurplusPacks(Scanned);
        WarnOfUnsoldPacks(std::exchange(FSupplied, {}));
        return true;
    }

    void Discarded() override { WarnOfUnsoldPacks(std::exchange(FSupplied, {})); }

private:
    void NoteSupplied(const TSaleLine& Line)
    {
        for (const TEMVSPackInfo& Pack : Line.EMVSInfo.Packs())
            if ((Pack.CheckedState == csPassed ||
                 (Pack.CheckedState == csNoResult && IsUnsettled(Pack.PackID))) &&
                !FSupplied.contains(Pack.PackID))
                FSupplied += Pack.PackID;
    }

    // The packs of the document's other lines. A working line outside the document is the copy of a line that
    // has the same packs, so it is compared with none.
    QList<const TEMVSItemInfo*> PacksBeside(TSaleLine* Line) const
    {
        QList<const TEMVSItemInfo*> Packs;
        if (QList<TSaleLine*> Others = FHost.Document().Lines(); Others.removeOne(Line))
            for (const TSaleLine* Other : std::as_const(Others))
                Packs += &Other->EMVSInfo;
        return Packs;
    }

    static bool IsRefused(const TEMVSPackInfo& Pack)
    {
        return Pack.CheckedState == csFailed &&
               LoadPackOperationResponse(Pack.PackOperationID).Reply.Operations.value(0).IsRefused();
    }

    // False when Barcode would add a pack to the sale that must not be handed out. Without a Barcode the user
    // scans a pack for a line that stands there, and decides himself.
    bool ScanPack(TSaleLine* Line, const QString& Barcode = {})
    {
        const TEMVSSaleItemInfo Before = Line ? Line->EMVSInfo : TEMVSSaleItemInfo();
        // What veterans get is often sold freely as another article, which has the barcode.
        auto* CheckFor = FHost.Kind() == ESaleKind::Veteran ? AskingProductCheck : ArticleProductCheck;
        if (!IsVerified(Line) || !ScanEMVSPack(Line->EMVSInfo, Barcode, AppOptions->EMVSUseRealtimeCheck(),
                                               CheckFor(Line->Article.ID(), HasRight(raEditArticles)),
                                               psUnknown, PacksBeside(Line)))
            return true;
        if (!Barcode.isEmpty() && IsRefused(Line->EMVSInfo.Packs().last())) {
            Line->EMVSInfo = Before;
            return false;
        }
        NoteSupplied(*Line);
        FAskedFor.removeOne(Line->Article.ID());
        // The pack may be supplied by now, so it stays on the
        // sale's line even if the user gives up this change.
        if (const QList<TSaleLine*> Lines = FHost.Document().Lines(); !Lines.contains(Line))
            for (TSaleLine* Sold : Lines)
                if (Sold->Article.ID() == Line->Article.ID())
                    Sold->EMVSInfo = Line->EMVSInfo;
        FHost.Document().SetModified(true);
        if (Barcode.isEmpty()) // else the window is in the middle of an entry, and refreshes itself later
            FHost.Refresh();
        return true;
    }

    TSaleHost& FHost;
    QList<std::pair<TEMVSInfoGUI*, std::function<TSaleLine*()>>> FButtons;
    QList<int> FSupplied; // the packs that were supplied from this window
    QList<int> FAskedFor; // the article of each missing pack that the user stays to scan
    bool FStayedForWarnings = false;
};

} // namespace

std::unique_ptr<TSaleAddOn> MakePacksAddOn(TSaleHost& Host)
{
    if (!GeneralOptions->IsEMVSVerifySalesOn() || Host.Kind() == ESaleKind::Wholesale)
        return nullptr;
    return std::make_unique<TPacksAddOn>(Host);
}
