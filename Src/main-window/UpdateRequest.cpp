#include "Src/main-window/UpdateRequest.h"

#include <QApplication>
#include <QScreen>
#include <QWindow>

TUpdateRequest::TUpdateRequest(QWidget& MainWindow) : QObject(&MainWindow), FMainWindow(MainWindow)
{
    tmrCloseTVN2.setInterval(30000);
    tmrCloseTVN2.setSingleShot(true);
    connect(&tmrCloseTVN2, &QTimer::timeout, this, &TUpdateRequest::CloseNow);
}

TUpdateRequest::~TUpdateRequest()
{
    delete FNote;
}

void TUpdateRequest::ShowUpdateRequestPopup()
{
    if (FNote)
        return;
    constexpr QSize Size(300, 200);
    constexpr int Opacity = 200;
    const QRect Screen = FMainWindow.screen()->availableGeometry();
    const QRect Place(Screen.bottomRight() - QPoint(Size.width(), Size.height()), Size);
    FNote =
        ShowPopupMessage("Изпратена е заявка за актуализация на аптечната програма!\r"
                         "Моля, затворете аптечната програма, за да бъде извършено обновяването!\r"
                         "Ако не откажете актуализацията до 30 сек., програмата ще се затвори автоматично!",
                         mtInformation, Place, nullptr, [this] { tmrCloseTVN2.stop(); });
    FNote->SetAlphaBlendValue(Opacity);
    // Moves the note in front of each new dialog: only a note in front of the topmost window can be closed.
    connect(qApp, &QApplication::focusWindowChanged, FNote, [Note = FNote](QWindow* Window) {
        if (!Window || !Note->isVisible() || Window == Note->windowHandle() ||
            Window == Note->windowHandle()->transientParent())
            return;
        Note->hide();
        Note->windowHandle()->setTransientParent(Window);
        Note->show();
    });
    tmrCloseTVN2.start();
}
