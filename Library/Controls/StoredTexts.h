#pragma once

class QString;

// A record that knows how long its texts may be. An edit that is bound to one of them takes no more.
class IStoredTexts {
public:
    virtual int TextLength(const QString& Property) const = 0; // 0: any

protected:
    ~IStoredTexts() = default;
};
