#pragma once

#include <QMap>
#include <QVariant>

#include <cstring>

// Reads a workbook as a spreadsheet program does, as far as tests need it: cells by "row,column".
class TWorkbook {
public:
    explicit TWorkbook(const QByteArray& File) : FFile(File)
    {
        const QByteArray Directory = Chain(Number<quint32>(FFile, 48));
        const QByteArray Stream = Chain(Number<quint32>(Directory, 128 + 116));
        QByteArray Data;
        for (int At = 0, Last = 0; At < Stream.size() - 4;) {
            const int Id = Number<quint16>(Stream, At), Size = Number<quint16>(Stream, At + 2);
            Data = Stream.mid(At + 4, Size);
            if (Id == 0xFC)
                FTexts = {Data.mid(8)};
            else if (Id == 0x3C && Last == 0xFC)
                FTexts += Data;
            const QString Cell = QString("%1,%2").arg(Number<quint16>(Data, 0)).arg(Number<quint16>(Data, 2));
            if (Id == 0x203)
                Cells[Cell] = Number<double>(Data, 6);
            else if (Id == 0xFD)
                Cells[Cell] = Text(Number<quint32>(Data, 6));
            Last = Id == 0x3C ? Last : Id;
            At += 4 + Size;
        }
    }

    QMap<QString, QVariant> Cells;

private:
    template <typename T>
    static T Number(const QByteArray& Data, qsizetype At)
    {
        T Result = {};
        if (At + qsizetype(sizeof(T)) <= Data.size())
            memcpy(&Result, Data.constData() + At, sizeof(T));
        return Result;
    }

    QByteArray Chain(quint32 Sector) const
    {
        QByteArray Result;
        const auto Link = [&](quint32 Of) {
            const quint32 Links = Number<quint32>(FFile, 76 + Of / 128 * 4);
            return Number<quint32>(FFile, 512 + Links * 512 + Of % 128 * 4);
        };
        for (; Sector < 0xFFFFFFF0 && Result.size() < FFile.size(); Sector = Link(Sector))
            Result += FFile.mid(512 + Sector * 512, 512);
        return Result;
    }

    QString Text(int Wanted) const
    {
        int Part = 0;
        qsizetype At = 0;
        for (int Index = 0;; ++Index) {
            if (At >= FTexts[Part].size())
                ++Part, At = 0;
            int Letters = Number<quint16>(FTexts[Part], At);
            At += 3;
            QString Text;
            for (; Letters > 0; --Letters, At += 2) {
                if (At >= FTexts[Part].size())
                    ++Part, At = 1;
                Text += QChar(Number<quint16>(FTexts[Part], At));
            }
            if (Index == Wanted)
                return Text;
        }
    }

    QByteArray FFile;
    QList<QByteArray> FTexts;
};
