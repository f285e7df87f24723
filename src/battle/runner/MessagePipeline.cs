namespace KalnBattle;

/// <summary>Can drop a message before anything else sees it.</summary>
public interface IMessageInputBlocker
{
    /// <param name="message">The message that is about to be executed.</param>
    /// <param name="state">The state before the message.</param>
    /// <param name="currentPlayerId">The current player; null between turns.</param>
    bool Block(IInputMessage message, IMatchState state, PlayerId? currentPlayerId);
}

/// <summary>Can reject a message that was not dropped.</summary>
public interface IMessageInputInterceptor
{
    bool Intercept(IInputMessage message, IMatchState state);
}

/// <summary>Receives each message before it is executed.</summary>
public interface IMessageInputListener
{
    void Listen(IInputMessage message, IMatchState state, PlayerId? currentPlayerId);
}

/// <summary>Receives each message after it was executed.</summary>
public interface IMessageOutputListener
{
    /// <param name="message">The executed message.</param>
    /// <param name="state">The state after the message.</param>
    /// <param name="currentPlayerId">The player whose turn it was before the message.</param>
    void Listen(IInputMessage message, IMatchState state, PlayerId? currentPlayerId);
}
