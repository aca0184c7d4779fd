#include "Src/report-catalogue/ledger/DictionaryKey.h"

#include "Platform/values/CodePages.h"

#include <array>

namespace {

struct TLetterPlace {
    char Place = 0; // from 1
    bool IsCapital = false;
};

// By the codes of Windows-1251.
std::array<TLetterPlace, 256> LetterPlaces()
{
    const QString Letters = "abcdefghijklmnopqrstuvwxyzабвгдеёжзийклмнопрстуфхцчшщъыьэюя";
    const QByteArray Small = ToWin1251(Letters), Capitals = ToWin1251(Letters.toUpper());
    std::array<TLetterPlace, 256> Places;
    int Next = 1;
    for (int Code = 0; Code < 'A'; ++Code)
        Places[Code].Place = char(Next++);
    for (int At = 0; At < Small.size(); ++At, ++Next) {
        Places[uchar(Small[At])] = {char(Next), false};
        Places[uchar(Capitals[At])] = {char(Next), true};
    }
    for (TLetterPlace& Each : Places)
        if (!Each.Place)
            Each.Place = char(Next++);
    return Places;
}

} // namespace

std::string DictionaryKey(const QString& Text)
{
    static const auto Places = LetterPlaces();
    const QByteArray Codes = ToWin1251(Text);
    size_t Size = Codes.size();
    while (Size > 0 && Codes[Size - 1] == ' ')
        --Size;
    std::string Key(2 * Size + 1, '\0'); // the places, a zero, which of them are capitals
    for (size_t At = 0; At < Size; ++At) {
        const TLetterPlace& Letter = Places[uchar(Codes[At])];
        Key[At] = Letter.Place;
        Key[Size + 1 + At] = Letter.IsCapital;
    }
    return Key;
}
