#pragma once

// What a DTM takes as the value of a parameter. No document of FDT tells it, so it is tried out on a second
// DTM object with the same data set, or with a new one when that lacks the parameter.

#include <optional>

#include "frame/HiddenFrame.h"

class Trial {
public:
    // `id` is the parameter's number. Throws Refused when there is no such object to be had.
    Trial(Instance& instance, std::string id);

    // The value that a person means: as it is, the text of a list's choice, or a date as it is shown.
    std::optional<std::string> Understand(const std::string& text);
    // The value as people read it: the text of a list's choice, or a date.
    std::string Read(const std::string& value);
    // For people: what the parameter takes, when it is not this one.
    std::string Allowed(const std::string& refused) { return m_name + ": " + DescribeAllowed(refused); }

private:
    struct Choice {
        std::string value, text;
    };

    std::string DescribeAllowed(const std::string& refused);
    std::string DescribeObstacle();  // to changing it at all
    bool Takes(const std::string& value);
    std::string Shown();  // as the DTM prints the present value
    std::vector<Choice> Choices();
    std::optional<std::string> UnderstandDate(const std::string& text);
    std::string Limit(double inside, double outside);

    HiddenFrame m_frame;
    Instance& m_copy;
    const std::string m_id;
    std::string m_name;
    std::string m_first;  // the value at the beginning
    std::string m_type;   // as FDT calls it
};
