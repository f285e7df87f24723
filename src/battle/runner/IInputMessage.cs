namespace KalnBattle;

/// <summary>A command to the battle, from a player, the computer, a replay or the set-up.</summary>
public interface IInputMessage
{
    /// <summary>The name of the message's class, by which its kind is told in JSON.</summary>
    string Name { get; }

    void Accept(IInputMessageVisitor visitor);
}

/// <summary>One operation for each kind of message.</summary>
public partial interface IInputMessageVisitor;
