#include "Src/deliveries/editor/DeliveryEditDlg.h"

#include "Platform/values/ProductCode.h"
#include "Src/verification/codes/LastScan.h"
#include "Src/verification/PackScanning.h"
#include "Src/verification/windows/PackStatus.h"

void TDeliveryEditDlgForm::SetUpPacks()
{
    const bool IsOn = IsEMVSVerifyOn(pdDelivery);
    acAddGS1Barcode->setVisible(IsOn);
    acGS1Barcodes->setToolTip("Добави баркод за верифициране към позицията (Ctrl+1)");
    if (!IsOn)
        return;
    dgrDeliveryItems->AddColumn({"EMVS_STATUS", "Състояние", 9, PackStatusPictures()});
    dgrDeliveryItems->AddColumn({"EMVS_BARCODES_INFO", "Баркодове", 9, Aligned(Qt::AlignHCenter)});
}

// Takes batch and expiry from the code when the article was
// found by scanning a pack, which becomes the line's first.
void TDeliveryEditDlgForm::TakeScannedPack(const QString& Text)
{
    if (ScannedProductCode(Text).isEmpty() || LastScan().PackID < 0)
        return;
    const TLastScan Scan = LastScan();
    cbParcelNo->setEditText(Scan.Product.Batch);
    if (const QDate Expiry = DecodeGS1Date(Scan.Product.ExpiryDate); Expiry.isValid())
        edeExpiryDate->SetValue(Expiry);
    if (acGS1Barcodes->isVisible())
        ScanEMVSPack(FPacks, Scan.Text, IsEMVSRealtimeCheckOn(pdDelivery));
    UpdateVerificationButton();
}

void TDeliveryEditDlgForm::UpdateVerificationButton()
{
    acGS1Barcodes->setVisible(HasArticle() && FArticle->EMVS_PRODUCT() && IsEMVSVerifyOn(pdDelivery));
    if (!acGS1Barcodes->isVisible())
        return;
    const int Factor = qMax(1, FArticle->AtomicMeasureFactor());
    const int Needed = (FQuantity + Factor - 1) / Factor;
    acGS1Barcodes->setText(QString("%1 / %2").arg(FPacks.ItemsCount()).arg(Needed));
    FPacksButton->setStyleSheet(QString("font-weight: bold; color: ") +
                                (FPacks.ItemsCount() >= Needed ? "green" : "red"));
}

void TDeliveryEditDlgForm::acGS1BarcodesExecute()
{
    ScanEMVSPack(FPacks, {}, IsEMVSRealtimeCheckOn(pdDelivery),
                 ArticleProductCheck(FArticle->ID(), CanAssignBarcodes()));
    UpdateVerificationButton();
}

void TDeliveryEditDlgForm::acAddGS1BarcodeExecute()
{
    if (!HasArticle())
        acEditExecute();
    acGS1BarcodesExecute();
}

void TDeliveryEditDlgForm::ShowLinePacks()
{
    ShowEMVSPackResults(FPacks);
}
