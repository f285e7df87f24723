using KalnBattle;

namespace KalnMeta;

/// <summary>Data that the match service adds to an action.</summary>
public interface IGameActionResponseData;

/// <summary>Data that the sender's device adds to an action.</summary>
public interface IGameActionMetaData;

/// <summary>An input in a match, with the number that it has on both devices.</summary>
public class GameActionData
{
    /// <summary>Null unless a turn begins.</summary>
    public IGameActionResponseData? responseData;
    /// <summary>Null unless a turn ends.</summary>
    public IGameActionMetaData? metaData;
    public IInputMessage gameMessage = null!;
    /// <summary>Whether the other device must not execute the action, because its battle does the same by itself.</summary>
    public bool skipGameAction;
    /// <summary>How many turns of the two players had ended before the action.</summary>
    public int? turn;
    /// <summary>The hash of everything that the sender's battle has reported since the last action; empty for actions of the service.</summary>
    public string? hash;
    public string userId = "";
    public string eventId = "";
    /// <summary>The number of the action in the match, from 0 without gaps.</summary>
    public int actionIndex;
    public int? clientSequenceIndex;

    /// <summary>Whether a player can send the message in a turn. All other messages come from the service, from developers or from battles against waves.</summary>
    public static bool IsOfPlayer(IInputMessage? message) => message is MoveUnitMessage or PickUnitMessage or EndTurnMessage or ActiveAbilityMessage
        or FinishUnitTurnMessage or RerollDraftOptionMessage;
}
