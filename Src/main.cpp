#include "Src/core/MainFrm/Start.h"

#include <QApplication>
#include <QLocale>

int main(int Count, char** Words)
{
    QApplication Application(Count, Words);
    Application.setApplicationName("Таворин");
    Application.setApplicationVersion(TAVORIN_VERSION);
    QLocale::setDefault(QLocale(QLocale::Bulgarian));
    return RunTavorin();
}
