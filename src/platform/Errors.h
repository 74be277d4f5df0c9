#pragma once

#include <stdexcept>

namespace platform {

// The exception types that callers distinguish. Each carries the complete message.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct NullReferenceError : Error {
    using Error::Error;
};
struct InvalidOperationError : Error {
    using Error::Error;
};
struct InvalidArgumentError : Error {
    using Error::Error;
};
struct OutOfRangeError : InvalidArgumentError {
    using InvalidArgumentError::InvalidArgumentError;
};
struct KeyNotFoundError : Error {
    using Error::Error;
};
struct DuplicateKeyError : InvalidArgumentError {
    using InvalidArgumentError::InvalidArgumentError;
};
struct TypeMismatchError : Error {
    using Error::Error;
};
struct FormatError : Error {
    using Error::Error;
};
struct NotImplementedError : Error {
    using Error::Error;
};
// A file could not be read or written. The message names the file and the reason.
struct FileError : Error {
    using Error::Error;
};
// Authored data is invalid. The message starts with "file:line: ".
struct DataError : Error {
    using Error::Error;
};

} // namespace platform
