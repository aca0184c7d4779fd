#include "Src/verification/windows/EMVSInfoGUI.h"

#include "Platform/forms/Guard.h"
#include "Src/verification/PackScanning.h"
#include "Src/verification/windows/PackStatus.h"

#include <QHBoxLayout>

TEMVSInfoGUI::TEMVSInfoGUI(const std::function<void()>& Scan, const QString& ScanHint)
{
    auto* Row = new QHBoxLayout(this);
    Row->setContentsMargins({});
    Row->setSpacing(0);
    for (QToolButton* Button : {btnStatus, btnCounter}) {
        Button->setAutoRaise(true);
        Button->setFocusPolicy(Qt::NoFocus);
        Row->addWidget(Button);
    }
    btnStatus->setObjectName("btnPackStatus");
    btnStatus->setToolTip("Резултати от верификацията");
    btnCounter->setObjectName("btnGS1Barcodes");
    btnCounter->setToolTip(ScanHint);
    QFont Bold = font();
    Bold.setBold(true);
    btnCounter->setFont(Bold);
    connect(btnStatus, &QToolButton::clicked, this,
            [this] { Guarded([this] { ShowEMVSPackResults(*FPacks); }); });
    connect(btnCounter, &QToolButton::clicked, this, [Scan] { Guarded(Scan); });
    hide();
}

void TEMVSInfoGUI::Refresh(const TEMVSItemInfo* Packs, int PacksNeeded, bool CanScan)
{
    setVisible(Packs);
    if (!Packs)
        return;
    if (!FPacks || FPacks->GetBarcodesStatus() != Packs->GetBarcodesStatus())
        btnStatus->setIcon(PackStatusIcon(Packs->GetBarcodesStatus()));
    FPacks = *Packs;
    btnCounter->setText(QString("%1 / %2").arg(Packs->ItemsCount()).arg(PacksNeeded));
    btnCounter->setEnabled(CanScan);
    QPalette Palette = btnCounter->palette();
    Palette.setColor(QPalette::ButtonText, Packs->ItemsCount() >= PacksNeeded ? QColor(0, 128, 0) : Qt::red);
    btnCounter->setPalette(Palette);
}
