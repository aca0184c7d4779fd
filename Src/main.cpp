#include "Src/core/MainFrm/MainFrm.h"

#include <QApplication>
#include <QLocale>

int main(int Count, char** Words)
{
    QApplication Application(Count, Words);
    QLocale::setDefault(QLocale(QLocale::Bulgarian));
    return RunTavorin();
}
