#include "Src/deliveries/suppliers/SupplierLogo.h"

#include "Platform/files/Files.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/nomenclatures/suppliers/Supplier.h"

#include <QCoreApplication>
#include <QDir>
#include <QToolBar>
#include <QToolButton>

void RefreshSupplierResourceFile(const QString& Folder, const QString& FileName)
{
    static QHash<QString, QDateTime> Asked; // a silent server delays one order a day, not each
    const QFileInfo File(QDir(Folder), FileName);
    QDateTime& LastAsked = Asked[File.filePath()];
    const auto IsOfToday = [](const QDateTime& Moment) { return Moment.addDays(1) > N18Now(); };
    if ((File.exists() && IsOfToday(File.lastModified())) || (LastAsked.isValid() && IsOfToday(LastAsked)))
        return;
    LastAsked = N18Now();
    if (MainWindow)
        MainWindow->BeginProgress("Актуализиране на ресурси към доставчик...");
    QDir().mkpath(Folder);
    DownloadURLToFile(GetChainHttpFolderURL() + "/WSOrders/images/" + FileName + GetNoCacheURLSuffix(),
                      File.filePath());
    if (MainWindow)
        MainWindow->EndProgress();
}

QAction* AddSupplierToolbarItem(QToolBar& Toolbar, int SupplierID)
{
    constexpr QSize LogoSize(40, 40);
    TSupplier Supplier;
    Supplier.Load(SupplierID);
    const QDir Folder(QCoreApplication::applicationDirPath() + "/Supplier_Resources");
    const QString FileName = SafeFileName(Supplier.Sticker() + "_logo.jpg");
    RefreshSupplierResourceFile(Folder.path(), FileName);

    auto* Item = new QToolButton;
    Item->setFocusPolicy(Qt::NoFocus); // the first key belongs to the order
    Item->setText("     " + Supplier.Name() + "     ");
    Item->setStyleSheet("font-weight: bold");
    Item->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    Item->setIconSize(LogoSize);
    if (const QPixmap Logo(Folder.filePath(FileName)); !Logo.isNull())
        Item->setIcon(Logo.scaled(LogoSize, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    return Toolbar.insertWidget(Toolbar.actions().value(0), Item);
}
