/*
 * Turns battles and raids into points for a tracker source. TrackerProgression passes quest events
 * to active trackers, whose handlers check the game mode, count the deeds and give the count to
 * AddPointsFor. That multiplies it by the configured points, adds the result through one delegate
 * and reports it through another. Trackers keep no points themselves, so they can be dropped and
 * made again without losing any.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Where trackers add their points.</summary>
public enum TrackerSourceType { liveEvent = 0 }

/// <summary>Adds points for one kind of deed of the player.</summary>
public abstract class ATracker(
    TrackerSourceType sourceType, string sourceId, TrackerProgression.AddPointsDelegate addPoints, TrackerProgression.IsActiveDelegate isActive,
    TrackerProgression.RecordChangesDelegate recordChanges, IKalnLogger logger, ATrackerConfig config) : AQuestEventHandler
{
    protected readonly IKalnLogger _logger = logger;

    public TrackerSourceType SourceType { get; } = sourceType;
    public string SourceId { get; } = sourceId;
    public TrackerType Type => config.type;

    public bool IsActive() => isActive(SourceId);

    /// <summary>
    /// A config class without IGameModeRestrictions counts in every mode.
    /// </summary>
    protected bool CountsIn(GameMode gameMode) => config is not IGameModeRestrictions restrictions || restrictions.IsGameModeAllowed(gameMode);

    /// <param name="count">How many times it happened.</param>
    protected void AddPointsFor(int count)
    {
        // Multiplied as long, because int could overflow: 100,000 deeds at 50,000 points make
        // 5,000,000,000, which is cut to 2,147,483,647.
        int points = (int)Math.Min((long)count * config.points, int.MaxValue);
        // Zero or negative points never reach the source, and points that it refuses with null are
        // not recorded.
        if (points >= 1 && addPoints(SourceId, points) is { } total) recordChanges(this, points, total);
    }
}

public sealed class Tracker_KillUnits(
    TrackerSourceType sourceType, string sourceId, TrackerProgression.AddPointsDelegate addPoints, TrackerProgression.IsActiveDelegate isActive,
    TrackerProgression.RecordChangesDelegate recordChanges, IKalnLogger logger, TrackerConfig_KillUnits config, IUnitPropertiesProvider unitPropertiesProvider)
    : ATracker(sourceType, sourceId, addPoints, isActive, recordChanges, logger, config)
{
    /// <summary>Kills in lost battles count too.</summary>
    public override void BattleEnded(
        GameMode gameMode, BattleOutcome outcome, bool wasLightningVictory, IBattleStatisticQuery battleStatisticQuery, int? trackIndex = null,
        WavesBattleState? wavesBattleState = null)
    {
        _logger.AddBreadcrumb(LogTopic.Trackers, "Tracker_KillUnits BattleEnded for game mode {0}.", gameMode);
        if (!CountsIn(gameMode)) return;
        // The unit id joins the trait filters in one list, which stays empty when neither is
        // configured.
        List<IUnitFilter> filters = config.traitRestrictions?.ToUnitFilters() ?? [];
        if (!string.IsNullOrEmpty(config.unitId)) filters.Add(new UnitWithQuestUnitIdFilter(config.unitId));
        AddPointsFor(AQuestTaskHandler.GetAmountOfEnemiesDefeated(battleStatisticQuery, unitPropertiesProvider, filters));
    }
}

public sealed class Tracker_RaidBattles(
    TrackerSourceType sourceType, string sourceId, TrackerProgression.AddPointsDelegate addPoints, TrackerProgression.IsActiveDelegate isActive,
    TrackerProgression.RecordChangesDelegate recordChanges, IKalnLogger logger, TrackerConfig_RaidBattles config, IUnitPropertiesProvider unitPropertiesProvider)
    : ATracker(sourceType, sourceId, addPoints, isActive, recordChanges, logger, config)
{
    public override void LocationRaided(GameMode gameMode, int locationIndex, IEnumerable<string> enemies, bool isLightningRaid)
    {
        _logger.AddBreadcrumb(LogTopic.Trackers, "Tracker_RaidBattles LocationRaided for game mode {0}. Location: {1}.", gameMode, locationIndex);
        if (!CountsIn(gameMode)) return;
        // At 10 points, a raid on four matching enemies gives 40 in the first case and 10 in the
        // second. Trait restrictions matter only in the first, where a raid without matching
        // enemies gives nothing.
        AddPointsFor(config.pointsBasedOnEnemiesInBattle
            ? AQuestTaskHandler.FilterUnits(enemies, unitPropertiesProvider, config.traitRestrictions?.ToUnitFilters()).Count
            : 1);
    }
}
