/*
 * Turns battle events into points for the human player and raises the loot multiplier of units.
 * AddScoreOperation.Execute picks the rule for the event type, and Add is the one place that
 * changes the player's score and publishes it. Damage score is tracked on the unit through
 * CollectedDamageShare and CollectedDamageScore, which AddDamageScore changes even if no human
 * player exists to receive the points. Kills and escapes pay the kill score and, as a secondary
 * amount, the damage score that their remaining health still brings.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Gives the human player points for kills, damage and other events.</summary>
public sealed class AddScoreOperation(IEntityServices services, IMatchState state, IOperationProcessor processor, BattleConfiguration configuration)
    : AOperation(services, state, processor)
{
    public void Execute(IScoreEvent scoreEvent)
    {
        switch (scoreEvent)
        {
            case DamageScoreEvent damage:
                AddForUnit(damage.Type, damage.Defender, AddDamageScore(damage.Defender, ShareOfHealth(damage.Defender, damage.Damage)), 0);
                break;
            case KillScoreEvent kill:
                // A maximum health below 1 would make the division in ShareOfHealth fail, so such
                // a unit counts with no share.
                var killedShare = GetMaximumHealth(kill.Killed) < 1 ? Fix64.Zero : ShareOfHealth(kill.Killed, kill.KilledHealth);
                // Example with a kill score of 100 and a maximum health of 200: a hit for 50 has
                // already given 25. A kill with 150 health left then gives 100 for the kill and 75
                // as secondary damage score.
                AddForUnit(kill.Type, kill.Killed, GetKillScore(kill.Killed), AddDamageScore(kill.Killed, killedShare));
                break;
            case FleeScoreEvent flee:
                var fledShare = ShareOfHealth(flee.Fleed, flee.Fleed.GetStat(StatType.Health, StatPart.Current));
                AddForUnit(flee.Type, flee.Fleed, GetKillScore(flee.Fleed), AddDamageScore(flee.Fleed, fledShare));
                break;
            case CompleteWaveScoreEvent wave:
                // Missing configuration at any level, or a turn without an entry, gives 0 points,
                // and Add then does nothing.
                var points = configuration?.Score?.CompleteWave?.GetValueOrDefault(wave.WaveTurn) ?? 0;
                // The points are paid once for each enemy player, with an event each time: 50
                // points and two enemies make 100. The environment does not count as an enemy.
                foreach (var _ in State.GetEnemyPlayers(wave.Player, includeEnvironment: false)) Add(points, wave.Type, null, wave.WaveIndex, 0);
                break;
            case SkipWaveScoreEvent skip:
                Add(BattleQuery.GetScoreForTurnSkipping(skip.SkippedTurns), skip.Type, null, skip.WaveIndex, 0);
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(scoreEvent), scoreEvent, "No such score event");
        }
    }

    private void AddForUnit(ScoreEventType type, IEntity unit, int score, int secondary) =>
        Add(score, type, unit, BattleQuery.GetWaveIndexOfUnit(unit.Id), secondary);

    private void Add(int score, ScoreEventType type, IEntity? unitSource, int? waveIndex, int secondary)
    {
        // Leaving on a zero score loses no secondary points: for kills and escapes both amounts
        // come from the kill score, so if that is 0, the damage score is 0 too.
        if (score == 0 || State.GetPlayerOfType(PlayerType.Human) is not { } receiver) return;
        var player = receiver.GetComponent<PlayerComponent>();
        player.AddScore(type, score);
        player.AddScore(ScoreEventType.Damage, secondary);

        // Built after both additions, so that the published total already contains them.
        var tags = new OrderedDictionary<TagKey, int>
        {
            { TagKey.Score_Points_Total, player.Score },
            { TagKey.Score_Points_Added, score },
            { TagKey.Score_Points_Added_Secondary, secondary },
            { TagKey.Score_Event_Type, (int)type },
        };
        if (unitSource != null) tags.Add(TagKey.Score_UnitSource, unitSource.Id.Int());
        if (waveIndex is { } index) tags.Add(TagKey.Score_Wave_Index, index);
        tags.Add(TagKey.Player_Id, player.PlayerId.Int());
        Events.Action(StepType.AddScore, receiver.Id, tags);
    }

    /// <summary>Adds the score for damage. Damage to one unit never gives more score than its death, however often it is healed.</summary>
    private int AddDamageScore(IEntity unit, Fix64 share)
    {
        var component = unit.GetComponent<UnitComponent>();
        var killScore = GetKillScore(unit);
        var remaining = Math.Max(killScore - component.CollectedDamageScore, 0);
        // The sum is rounded, not each hit: otherwise many small hits would give less than a big one.
        component.CollectedDamageShare = Fix64.Min(component.CollectedDamageShare + share, 1);
        // With a kill score of 10 and three hits of share 0.04, the sums 0.4, 0.8 and 1.2 round to
        // 0, 1 and 1. The hits therefore give 0, 1 and 0 points, while rounding each alone would
        // give 0 in total.
        var points = (int)Fix64.Clamp(Fix64.Round(killScore * component.CollectedDamageShare) - component.CollectedDamageScore, 0, remaining);
        component.CollectedDamageScore += points;
        return points;
    }

    /// <summary>
    /// A unit without a configured kill score is worth 0, which also makes its damage worth
    /// nothing.
    /// </summary>
    private int GetKillScore(IEntity unit) => configuration?.Score?.Kill?.GetValueOrDefault(unit.GetUnitId()) ?? 0;

    private static Fix64 ShareOfHealth(IEntity unit, int health) => (Fix64)health / GetMaximumHealth(unit);
    private static int GetMaximumHealth(IEntity unit) => unit.GetStat(StatType.Health, StatPart.Maximum);
}

/// <summary>Raises the loot that the player gets for a unit.</summary>
public sealed class IncreaseLootMultiplierOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="unit">The unit, or its tile.</param>
    /// <param name="target">The target of the ability. It is only published.</param>
    /// <param name="amount">The increase in percentage points.</param>
    public OperationResult Execute(IEntity unit, IEntity target, int amount)
    {
        // A tile without a unit is an accepted input: nothing changes and no event is published.
        if (unit.GetUnit(State) is not { } found) return default;
        var component = found.GetComponent<UnitComponent>();
        // Increases add up and do not multiply: 20 and then 30 raise the value by 50. The event
        // carries the new total, not the increase.
        component.LootMultiplierPct += amount;
        Events.Action(StepType.LootInfo, found.Id, new()
        {
            { TagKey.UnitStats_LootMultiplierPct, component.LootMultiplierPct },
            { TagKey.Target_Id, target?.Id.Int() ?? EntityId.NO_ENTITY.Int() },
        });
        return default;
    }
}
