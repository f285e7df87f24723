namespace KalnBattle;

/// <summary>Asked first; can drop a message, and then nobody hears of it.</summary>
public interface IMessageInputBlocker
{
    /// <param name="message">The message about to be executed.</param>
    /// <param name="state">The battle as it is.</param>
    /// <param name="currentPlayerId">None when it is nobody's turn.</param>
    bool Block(IInputMessage message, IMatchState state, PlayerId? currentPlayerId);
}

/// <summary>Can reject a message that no blocker has dropped.</summary>
public interface IMessageInputInterceptor
{
    bool Intercept(IInputMessage message, IMatchState state);
}

/// <summary>Hears of a message before it is executed.</summary>
public interface IMessageInputListener
{
    void Listen(IInputMessage message, IMatchState state, PlayerId? currentPlayerId);
}

/// <summary>Hears of a message after it was executed.</summary>
public interface IMessageOutputListener
{
    /// <param name="message">The executed message.</param>
    /// <param name="state">The battle as the message left it.</param>
    /// <param name="currentPlayerId">The player whose turn it was before the message.</param>
    void Listen(IInputMessage message, IMatchState state, PlayerId? currentPlayerId);
}
