using KalnMeta;

namespace KalnClient;

/// <summary>Tells how soon a battle has to be won to give more.</summary>
public interface ILightningVictory
{
    bool HasLightningVictory(int currentMatchIndex);

    /// <summary>Of the player's turns; none where there is nothing to gain.</summary>
    int? TurnsNeeded(int currentMatchIndex);

    /// <summary>With the turn that goes on; 0 or less when it is too late.</summary>
    int? TurnsRemaining(int currentMatchIndex, int amountOfTurnsStarted);
}

public abstract class ALightingVictory : ILightningVictory
{
    public bool HasLightningVictory(int currentMatchIndex) => TurnsNeeded(currentMatchIndex) != null;
    public abstract int? TurnsNeeded(int currentMatchIndex);
    public int? TurnsRemaining(int currentMatchIndex, int amountOfTurnsStarted) => CountRemaining(TurnsNeeded(currentMatchIndex), amountOfTurnsStarted);

    /// <summary>Whether a victory in the turn that goes on is soon enough.</summary>
    public static bool IsInTime(int? turnsRemaining) => turnsRemaining > 0;

    /// <summary>The turn that goes on is still there to win in.</summary>
    public static int? CountRemaining(int? turnsNeeded, int amountOfTurnsStarted) => turnsNeeded - Math.Max(0, amountOfTurnsStarted - 1);
}

public sealed class CampaignLightningVictory(IReadOnlyList<CampaignConfigDto> campaignBattles) : ALightingVictory
{
    public override int? TurnsNeeded(int currentMatchIndex) => campaignBattles[currentMatchIndex].lightningVictory is > 0 and var turns ? turns : null;
}

/// <summary>For one battle of an event, whichever is asked for. With 0 turns it is too late from the start.</summary>
public abstract class AEventLightningVictory(int turnsNeeded) : ALightingVictory
{
    public override int? TurnsNeeded(int currentMatchIndex) => turnsNeeded;
}

public sealed class CampaignEventLightningVictory(int turnsNeeded) : AEventLightningVictory(turnsNeeded);
public sealed class MachinesOfWarEventLightningVictory(int turnsNeeded) : AEventLightningVictory(turnsNeeded);
