/*
 * Adds forms of Log that take a format and its arguments to any IKalnLogger. The shortcuts choose
 * the level, and the calls meet in the overload with a topic, which formats the text and passes it
 * on without payload or title addition.
 */
namespace KalnCore;

/// <summary>Formats a text and logs it. A bad format becomes an error line, never an exception of the caller.</summary>
public static class IKalnLoggerExtensions
{
    /// <summary>
    /// The level comes first here and the message first in the interface, which keeps the two
    /// groups of overloads apart.
    /// </summary>
    public static void Log(this IKalnLogger logger, LogLevel level, string format, params object?[] args) =>
        Log(logger, level, LogTopic.General, format, args);

    public static void Log(this IKalnLogger logger, LogLevel level, LogTopic topic, string format, params object?[] args)
    {
        try
        {
            logger.Log(string.Format(format, args), topic, level);
        }
        catch (Exception e)
        {
            // The format is inserted as plain text, so its braces can't fail a second time. For
            // example, "{0} of {1}" with one argument ends here, logged as an error under General
            // whatever topic and level were asked for.
            logger.Log($"Couldn't format \"{format}\": {e}", LogTopic.General, LogLevel.Error);
        }
    }

    public static void LogInfo(this IKalnLogger logger, string format, params object?[] args) => Log(logger, LogLevel.Info, format, args);
    public static void LogWarning(this IKalnLogger logger, string format, params object?[] args) => Log(logger, LogLevel.Warning, format, args);
    public static void LogError(this IKalnLogger logger, string format, params object?[] args) => Log(logger, LogLevel.Error, format, args);

    public static void LogWarning(this IKalnLogger logger, LogTopic topic, string format, params object?[] args) =>
        Log(logger, LogLevel.Warning, topic, format, args);

    public static void LogError(this IKalnLogger logger, LogTopic topic, string format, params object?[] args) =>
        Log(logger, LogLevel.Error, topic, format, args);
}
