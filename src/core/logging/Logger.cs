namespace KalnCore;

public interface ILogAppender
{
    void Log(string message, string stackTrace, QMLogType type, string? category, string? topic);
}

public interface ILogFilter
{
    /// <summary>Whether the message may pass.</summary>
    bool ShouldLog(string message, QMLogType type, string? category, string? topic);
}

/// <summary>Passes every message to its appenders, in the order in which they were added. Only one thread may use it.</summary>
public sealed class Logger
{
    private readonly record struct NamedLogAppender(string Name, ILogAppender Appender);

    private readonly List<NamedLogAppender> _appenders = [];

    /// <summary>Adds an appender. Returns its wrapper, to which filters can be added.</summary>
    public FilteredLogAppender AddLogAppender(ILogAppender appender, string name)
    {
        var filtered = new FilteredLogAppender(appender);
        _appenders.Add(new NamedLogAppender(name, filtered));
        return filtered;
    }

    public void Log(string message, QMLogType type, string? category, string? topic)
    {
        for (var i = 0; i < _appenders.Count; i++) _appenders[i].Appender.Log(message, "", type, category, topic);
    }
}

public sealed class FilteredLogAppender(ILogAppender appender) : ILogAppender
{
    private readonly LogFilters _filters = new();

    public void AddFilter(ILogFilter? filter, string name) => _filters.AddFilter(filter, name);

    public void Log(string message, string stackTrace, QMLogType type, string? category, string? topic)
    {
        if (_filters.ShouldLog(message, type, category, topic)) appender.Log(message, stackTrace, type, category, topic);
    }
}

/// <summary>Lets a message pass only if all of its filters do.</summary>
public sealed class LogFilters : ILogFilter
{
    private readonly record struct NamedFilter(string Name, ILogFilter Filter);

    private List<NamedFilter>? _filters;

    public void AddFilter(ILogFilter? filter, string name)
    {
        if (filter != null) (_filters ??= []).Add(new NamedFilter(name, filter));
    }

    public bool ShouldLog(string message, QMLogType type, string? category, string? topic)
    {
        if (_filters == null) return true;
        foreach (var entry in _filters)
            if (!entry.Filter.ShouldLog(message, type, category, topic)) return false;
        return true;
    }
}

/// <summary>Suppresses messages by category or topic.</summary>
/// <param name="acceptedTypes">The message types that pass when no category decides; all when absent.</param>
public sealed class LogFilter(List<QMLogType>? acceptedTypes = null) : ILogFilter
{
    private readonly List<CategoryFilter> _categoryFilters = [];

    public void IgnoreLogsForCategory(string category) => _categoryFilters.Add(new CategoryFilter(category));

    public void SetCategoryEnabled(string category, bool enabled)
    {
        var filter = _categoryFilters.Find(f => f.IsForCategory(category));
        if (filter != null) filter.enabled = !enabled;
        else if (!enabled) IgnoreLogsForCategory(category);
    }

    public bool ShouldLog(string message, QMLogType type, string? category, string? topic)
    {
        foreach (var filter in _categoryFilters)
        {
            var result = filter.ShouldLog(type, category, topic);
            if (result != ShouldLogResult.Unknown) return result == ShouldLogResult.Log;
        }
        return acceptedTypes == null || acceptedTypes.Contains(type);
    }
}

public enum ShouldLogResult { Log = 0, NoLog = 1, Unknown = 2 }

/// <summary>Decides about the messages whose category or topic it lists.</summary>
public sealed class CategoryFilter(List<string>? categories, List<QMLogType>? acceptedTypes = null)
{
    /// <summary>A filter that is not enabled decides nothing.</summary>
    public bool enabled = true;

    public CategoryFilter(string category) : this([category]) { }

    public bool IsForCategory(string category) => categories is [var only] && only == category;

    public ShouldLogResult ShouldLog(QMLogType type, string? category, string? topic)
    {
        if (!enabled || categories == null) return ShouldLogResult.Unknown;
        if (!(category != null && categories.Contains(category)) && !(topic != null && categories.Contains(topic))) return ShouldLogResult.Unknown;
        return acceptedTypes != null && acceptedTypes.Contains(type) ? ShouldLogResult.Log : ShouldLogResult.NoLog;
    }
}
