using KalnCore;

namespace KalnMeta;

public interface IReadWriteOnceErrorReporter
{
    void WriteTwiceError(Type typeOfValue);
    void NeverWrittenError(Type typeOfValue);
    void AlreadyReadError(Type typeOfValue);
}

/// <summary>Logs each misuse of a ReadWriteOnce as a warning.</summary>
public sealed class LoggerErrorReporter(IKalnLogger? logger) : IReadWriteOnceErrorReporter
{
    public static LoggerErrorReporter Instance(IKalnLogger? logger) => new(logger);

    public void WriteTwiceError(Type typeOfValue) => Warn("Attempt to write value twice: ", typeOfValue);
    public void AlreadyReadError(Type typeOfValue) => Warn("Value was already read: ", typeOfValue);
    public void NeverWrittenError(Type typeOfValue) => Warn("Value was never written: ", typeOfValue);

    private void Warn(string text, Type typeOfValue) => logger?.Log(text + typeOfValue.Name, LogLevel.Warning);
}

/// <summary>Holds a value that is set once and read once, such as for a request that is sent later. Misuse is only reported; no exception is thrown.</summary>
public sealed class ReadWriteOnce<T>(IReadWriteOnceErrorReporter? reporter)
{
    private T? _value;
    private bool _wasRead, _wasWritten;

    public bool HasData() => _wasWritten;

    /// <summary>Keeps the first value; a second call is only reported.</summary>
    public void Set(T value)
    {
        if (_wasWritten) reporter?.WriteTwiceError(typeof(T));
        else (_value, _wasWritten) = (value, true);
    }

    public T? Get()
    {
        if (!_wasWritten)
        {
            reporter?.NeverWrittenError(typeof(T));
            return default;
        }
        if (_wasRead) reporter?.AlreadyReadError(typeof(T));
        _wasRead = true;
        return _value;
    }
}
