using KalnMeta;

namespace KalnClient;

/// <summary>Tells in how many turns a battle has to be won for a lightning victory, which gives more rewards.</summary>
public interface ILightningVictory
{
    bool HasLightningVictory(int currentMatchIndex);

    /// <summary>The number of the player's turns; null if there are no additional rewards.</summary>
    int? TurnsNeeded(int currentMatchIndex);

    /// <summary>The number of turns that are left, including the current one; 0 or less when it is too late.</summary>
    int? TurnsRemaining(int currentMatchIndex, int amountOfTurnsStarted);
}

public abstract class ALightingVictory : ILightningVictory
{
    public bool HasLightningVictory(int currentMatchIndex) => TurnsNeeded(currentMatchIndex) != null;
    public abstract int? TurnsNeeded(int currentMatchIndex);
    public int? TurnsRemaining(int currentMatchIndex, int amountOfTurnsStarted) => CountRemaining(TurnsNeeded(currentMatchIndex), amountOfTurnsStarted);

    /// <summary>Whether a victory in the current turn is a lightning victory.</summary>
    public static bool IsInTime(int? turnsRemaining) => turnsRemaining > 0;

    /// <summary>Counts the remaining turns, including the current one.</summary>
    public static int? CountRemaining(int? turnsNeeded, int amountOfTurnsStarted) => turnsNeeded - Math.Max(0, amountOfTurnsStarted - 1);
}

public sealed class CampaignLightningVictory(IReadOnlyList<CampaignConfigDto> campaignBattles) : ALightingVictory
{
    public override int? TurnsNeeded(int currentMatchIndex) => campaignBattles[currentMatchIndex].lightningVictory is > 0 and var turns ? turns : null;
}

/// <summary>The rule for a single battle of an event, so the match's index doesn't matter. With 0 turns a lightning victory is impossible.</summary>
public abstract class AEventLightningVictory(int turnsNeeded) : ALightingVictory
{
    public override int? TurnsNeeded(int currentMatchIndex) => turnsNeeded;
}

public sealed class CampaignEventLightningVictory(int turnsNeeded) : AEventLightningVictory(turnsNeeded);
public sealed class MachinesOfWarEventLightningVictory(int turnsNeeded) : AEventLightningVictory(turnsNeeded);
