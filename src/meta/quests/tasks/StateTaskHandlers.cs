/*
 * Handles tasks about a state the player may already have reached, such as a guild, a level or a
 * won campaign battle. InitializeQuestTaskAmount reads that state from a progression, so earlier
 * achievements count. Most handlers also react to an event, either by adding 1 or by working out
 * the whole amount again. Those that recompute depend on the progression being up to date before
 * the event is raised.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public class JoinGuildTaskHandler(IGuildProgression guildProgression) : AQuestTaskHandler
{
    public override void JoinedGuild() => AddAmount(1);

    /// <summary>
    /// Adds rather than sets, so each call made while the player is in a guild adds 1 again.
    /// </summary>
    public override void InitializeQuestTaskAmount()
    {
        if (guildProgression.IsInGuild()) AddAmount(1);
    }
}

public class UnlockUnitTaskHandler(IUnitProgression unitProgression) : AQuestTaskHandler
{
    public override void HeroUnlocked(string? unitId)
    {
        // The empty test keeps a null unitId from matching a task without a heroId, since null
        // equals null.
        if (!string.IsNullOrEmpty(unitId) && unitId == GetTaskParameters()?.heroId) AddAmount(1);
    }

    public override void InitializeQuestTaskAmount()
    {
        // The pattern rejects both a null and an empty heroId before the progression is asked.
        if (GetTaskParameters()?.heroId is { Length: > 0 } heroId && unitProgression.HasUnitUnlocked(heroId)) AddAmount(1);
    }
}

public class HavePowerLevelTaskHandler(IPlayerProgression playerProgression) : AQuestTaskHandler
{
    /// <summary>
    /// The amount is the level itself and not the number of rises: going from 7 to 8 passes on 8.
    /// </summary>
    public override void ClaimedPowerLevelChanged(Level newPowerLevel) => SetAmountIfLargerThanPrevious((int)newPowerLevel);
    public override void InitializeQuestTaskAmount() => ClaimedPowerLevelChanged(playerProgression.GetClaimedPowerLevel());
}

/// <summary>Counts the player's units of a faction that have reached a certain step.</summary>
public abstract class AHaveHeroOfFactionTaskHandler<T>(Contract contract, IUnitProgression unitProgression, string minimumName, Func<TaskParametersDto, T?> readMinimum)
    : AQuestTaskHandler where T : struct
{
    /// <summary>
    /// Called only for units of the wanted faction, as the count tests the faction first.
    /// </summary>
    protected abstract bool Reaches(IUnitModel unit, T minimum);

    public override void InitializeQuestTaskAmount()
    {
        TaskParametersDto? parameters = GetTaskParameters();
        if (IsInvalid(contract, parameters?.factionId != null, "factionId")) return;
        T? minimum = readMinimum(parameters!);
        // Only a missing minimum is refused. T is a struct, so T? keeps null apart from a real 0.
        if (IsInvalid(contract, minimum != null, minimumName)) return;
        List<IUnitModel> units = unitProgression.GetUnlockedUnitsAndMachines();
        // With a minimum of 10, units of the faction at 8, 10 and 12 give 2.
        SetAmountIfLargerThanPrevious(units.Count(unit => unit.GetProperties().FactionId == parameters!.factionId && Reaches(unit, minimum!.Value)));
        // The list came from the pool and must not be used after this. Both early returns happen
        // before it is fetched.
        ListPool<IUnitModel>.Release(units);
    }
}

public class HaveHeroOfFactionAtLevelTaskHandler(Contract contract, IUnitProgression unitProgression)
    : AHaveHeroOfFactionTaskHandler<Level>(contract, unitProgression, "possibleLevel", task => task.level)
{
    protected override bool Reaches(IUnitModel unit, Level minimum) => unit.GetXp().CurrentLevel >= minimum;
    public override void HeroXpLevelChanged() => InitializeQuestTaskAmount();
}

public class HaveHeroOfFactionAtRankTaskHandler(Contract contract, IUnitProgression unitProgression)
    : AHaveHeroOfFactionTaskHandler<int>(contract, unitProgression, "possibleRank", task => task.rank)
{
    protected override bool Reaches(IUnitModel unit, int minimum) => unit.GetRank() >= minimum;
    public override void HeroRankChanged() => InitializeQuestTaskAmount();
}

public class HaveHeroOfFactionAtAbilityLevelTaskHandler(Contract contract, IUnitProgression unitProgression)
    : AHaveHeroOfFactionTaskHandler<Level>(contract, unitProgression, "possibleLevel", task => task.level)
{
    /// <summary>
    /// The unit list includes machines, so they are ruled out before their abilities are read. One
    /// ability is enough, and a unit with both at the minimum still counts once.
    /// </summary>
    protected override bool Reaches(IUnitModel unit, Level minimum) =>
        !unit.GetProperties().IsMachineOfWar && (unit.GetPrimaryAbility().Level >= minimum || unit.GetSecondaryAbility().Level >= minimum);
    public override void UpgradedAnAbility() => InitializeQuestTaskAmount();
}

/// <summary>Counts the battles that were won in a campaign. The number can fall.</summary>
public class BeatLevelOfCampaignTaskHandler(ICampaignProgressions campaignProgressions, Contract contract, IKalnLogger logger) : AQuestTaskHandler
{
    private const string MissingParameter = "BeatLevelOfCampaignTaskHandler missing task parameter";

    /// <summary>
    /// The arguments are ignored: any battle, won or lost and in any mode, causes a recount from
    /// the campaign's progress.
    /// </summary>
    public override void BattleEnded(
        GameMode gameMode, BattleOutcome outcome, bool wasLightningVictory, IBattleStatisticQuery battleStatisticQuery, int? trackIndex = null,
        WavesBattleState? wavesBattleState = null) => InitializeQuestTaskAmount();

    public override void InitializeQuestTaskAmount()
    {
        string? id = GetTaskParameters()?.campaignId;
        CampaignType? type = GetTaskParameters()?.campaignType;
        // Without an id or a type the previous amount stays, whereas an unknown campaign sets it
        // to 0.
        if (IsInvalid(contract, id != null, "possibleCampaignId", MissingParameter) || IsInvalid(contract, type != null, "possibleCampaignType", MissingParameter)) return;
        ICampaignProgression? campaign = campaignProgressions.GetCampaign(type!.Value, id!);
        // Require returns true when the condition fails, so this branch handles the missing
        // campaign.
        if (contract.Require(
            campaign != null, "Couldn't get campaign for BeatLevelOfCampaignTaskHandler", StackDict.New("possibleCampaignType", type, "possibleCampaignId", id)))
        {
            SetAmount(0);
            return;
        }
        CampaignLockedState lockedState = campaign!.GetCampaignLockedState();
        // An index of 9 gives 9 while the campaign is unfinished, and 10 once it is finished or
        // completed.
        int lastLocationIndexReached = campaign.GetLastLocationIndexReached(ignoreIfLastLevelWasMarkedAsReachedByPlayer: true);
        // The last battle opens no further one, so its victory is added here.
        SetAmount(lastLocationIndexReached + (lockedState is CampaignLockedState.UnlockedFinished or CampaignLockedState.UnlockedCompleted ? 1 : 0));
        logger.Log(
            "BeatLevelOfCampaignTaskHandler - Set amount", LogTopic.Quests, LogLevel.Info, StackDict.New(
                "possibleCampaignType", type, "possibleCampaignId", id, "lockedState", lockedState, "lastLocationIndexReached", lastLocationIndexReached,
                "amount", GetAmount()));
    }
}

/// <summary>Only counts when the task begins.</summary>
public class ReachBattlePassTierTaskHandler(IBattlePassProgression battlePassProgression) : AQuestTaskHandler
{
    public override void InitializeQuestTaskAmount()
    {
        // With no visible event the amount is left as it is.
        if (battlePassProgression.TryGetModelOfCurrentlyVisibleEvent(out IBattlePassModel? model)) SetAmountIfLargerThanPrevious((int)model.GetFirstUnclaimedTierLevel());
    }
}
