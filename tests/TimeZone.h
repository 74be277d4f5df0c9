#pragma once

#include <cstdlib>
#include <ctime>

// Sets the process's time zone for the lifetime of this object.
class TimeZone {
public:
    explicit TimeZone(const char* rule) {
        setenv("TZ", rule, 1);
        tzset();
    }
    ~TimeZone() {
        unsetenv("TZ");
        tzset();
    }
};
