namespace KalnBattle;

/// <summary>Runs one battle.</summary>
public interface IKalnRunner
{
    /// <summary>Executes a message, unless the battle blocks or rejects it.</summary>
    void Apply(IInputMessage message);

    void InvalidateCaches();
}
