using KalnBattle;

namespace KalnMeta;

/// <summary>What the service adds to an action.</summary>
public interface IGameActionResponseData;

/// <summary>What a device adds to an action.</summary>
public interface IGameActionMetaData;

/// <summary>One input of a match, as both devices number it.</summary>
public class GameActionData
{
    /// <summary>Only where a turn begins.</summary>
    public IGameActionResponseData? responseData;
    /// <summary>Only where a turn ends.</summary>
    public IGameActionMetaData? metaData;
    public IInputMessage gameMessage = null!;
    /// <summary>The other device's battle does this by itself.</summary>
    public bool skipGameAction;
    /// <summary>How many turns of people had ended.</summary>
    public int? turn;
    /// <summary>Of all that the sender's battle told since the last one. Empty for what the service does.</summary>
    public string? hash;
    public string userId = "";
    public string eventId = "";
    /// <summary>From 0, without gaps.</summary>
    public int actionIndex;
    public int? clientSequenceIndex;

    /// <summary>What a player does in a turn. All else is the service's, or a tester's.</summary>
    public static bool IsOfPlayer(IInputMessage? message) => message is MoveUnitMessage or PickUnitMessage or EndTurnMessage or ActiveAbilityMessage
        or FinishUnitTurnMessage or SkipToNextWaveMessage or RerollDraftOptionMessage;
}
