/*
 * Tests conditions for a named owner and logs those that fail; a failed condition is not thrown,
 * so the caller decides whether to go on. The overloads without a payload supply an empty one, and
 * all failures meet in LogViolation. A failed Check is logged as a warning, a failed Require or
 * Ensure as an error.
 */
namespace KalnCore;

public enum AssertionType { Check = 0, Precondition = 1, Postcondition = 2 }

/// <summary>Logs failed conditions with the name of the object that tests them.</summary>
/// <remarks><c>Check</c> and <c>Require</c> return true when the condition FAILED, for an early return at the call site.</remarks>
public sealed class Contract(string owner, LogTopic logTopic, IKalnLogger? logger)
{
    public bool Check(bool condition, string message, string? stackTraceTitleAddition = null) =>
        Check(condition, message, StackDict.Empty(), stackTraceTitleAddition);

    public bool Check<T1, T2, T3, T4, T5>(
        bool condition, string message, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null)
    {
        if (!condition) LogViolation(AssertionType.Check, LogLevel.Warning, message, payload, stackTraceTitleAddition);
        // The result depends on the condition alone: a failure returns true even when there is no
        // logger to report it to.
        return !condition;
    }

    public bool Require(bool condition, string message, string? stackTraceTitleAddition = null) =>
        Require(condition, message, StackDict.Empty(), stackTraceTitleAddition);

    public bool Require<T1, T2, T3, T4, T5>(
        bool condition, string message, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition = null)
    {
        if (!condition) LogViolation(AssertionType.Precondition, LogLevel.Error, message, payload, stackTraceTitleAddition);
        return !condition;
    }

    public void Ensure(bool condition, string message, string? stackTraceTitleAddition = null)
    {
        if (!condition) LogViolation(AssertionType.Postcondition, LogLevel.Error, message, StackDict.Empty(), stackTraceTitleAddition);
    }

    /// <summary>
    /// The member name of the type becomes part of the text: a failed Check with owner "Store" and
    /// message "No price" gives "Check in Store. No price". With a null logger the text isn't even
    /// built.
    /// </summary>
    private void LogViolation<T1, T2, T3, T4, T5>(
        AssertionType type, LogLevel level, string message, StackDict<T1, T2, T3, T4, T5> payload, string? stackTraceTitleAddition) =>
        logger?.Log($"{type} in {owner}. {message}", logTopic, level, payload, stackTraceTitleAddition);
}
