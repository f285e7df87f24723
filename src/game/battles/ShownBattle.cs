using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln;

/// <summary>Plays a battle in its scene without drawing it. Only one can run at a time, because the scene uses static state of the process.</summary>
public static class ShownBattle
{
    private const int MaxFrames = 30_000;
    /// <summary>The distance from its place at which a unit's displacement can't be seen.</summary>
    private const float Unseen = AUnitView.ONE_TILE_DISTANCE / 10;

    /// <summary>Plays a battle in its scene and compares it with the result of the same battle without a scene.</summary>
    /// <returns>Logged errors, and differences during the battle and at its end.</returns>
    public static IReadOnlyList<string> Check(IBattleSource source, BattleResult unseen, BattleSpeed speed)
    {
        List<string> faults = [];
        BattleEndReason? end = null;
        using var world = new World(new(540, 960));
        Art.ArtFamilies.Define();
        world.Logged += (kind, text, stack) =>
        {
            // Messages that are shown twice, too early or not at all only log a warning, which counts as an error here. Effects may come early together with the event that caused them.
            var isWrong = kind == LogKind.Warning && text.StartsWith("[BattleVisuals]", StringComparison.Ordinal) && !text.Contains("effect message executed out of order");
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert || end is null && isWrong) faults.Add(text + "\n" + stack);
        };
        var view = BattleScene.Open(source.Create(unseen.Seed), unseen.Seed, Settings.GetGameSpeed(speed), autoPlay: false, onFinished: reason =>
        {
            end = reason;
            return true;
        });
        HashSet<string> wrong = [];
        for (var frame = 0; end is null && frame < MaxFrames; frame++)
        {
            world.Step(1 / 30f);
            if (IsQuiet(view)) faults.AddRange(WrongValues(view).Where(wrong.Add));
        }
        if (end is null) faults.Add($"is not over after {MaxFrames} frames\n{string.Join('\n', view.GameViews.GetAllUnitViews().Where(unit => !unit.IsInState(UnitState.Idle) || unit.IsDead()).Select(Describe))}");
        else if (HeadlessBattle.HashOf(view.Runner.GetRecordedReplay()!) != unseen.Hash) faults.Add("goes another way when it is shown");
        else faults.AddRange(Differences(view));
        return faults;
    }

    private static IEnumerable<string> Differences(KalnMainView view)
    {
        var state = view.Runner.Match.GetState();
        var alive = state.GetPool(EntityPool.AliveUnits);
        if (Differ(alive.OrderBy(unit => unit.Id).Select(unit => $"{UnitNamingConventions.GetUnitIdWithoutLevel(unit.GetUnitId())} {unit.Id}"),
            view.GameViews.GetAllUnitViews().Where(unit => !unit.IsDead() && unit.State is not (UnitState.Dying or UnitState.Dead)).OrderBy(unit => unit.Id).Select(unit => $"{unit.UnitId} {unit.Id}")) is { } units)
        {
            yield return "shows other units alive" + units;
            yield break;
        }
        foreach (var unit in alive)
        {
            var name = unit.GetUnitId();
            if (view.GameViews.GetUnitView(unit.Id) is not { } shown)
            {
                yield return $"does not show {name}";
                continue;
            }
            if (Differ([unit.GetStat(StatType.Health, StatPart.Current)], [shown.Health]) is { } health) yield return $"shows other health of {name}{health}";
            // Some bosses run off when the battle is over, so their tiles are not compared.
            if (!unit.HasTriggeredAbility(TriggeredAbilityType.GuildBossRunAway) && Differ(unit.GetTileIds(state), shown.Tiles.Select(tile => tile.Id)) is { } tiles) yield return $"shows {name} on other tiles{tiles}";
            var effects = state.GetAllWith<EffectComponent>()
                .Where(effect => effect.GetComponent<EffectComponent>() is var it && it.AppliedTargetIds.Contains(unit.Id) && !StaticBattleRules.Effect.IsInvisible(it.EffectType));
            if (Differ(effects.Select(effect => effect.Id).Order(), shown.Effects.Keys.Order()) is { } others) yield return $"shows other effects on {name}{others}";
        }
    }

    /// <summary>Whether everything that happened in the battle has been shown.</summary>
    private static bool IsQuiet(KalnMainView view) =>
        view.GameViews is { IsUpToDate: true } views && view.Runner.Match.GetState().IsMatchRunning() && views.GetAllUnitViews().All(unit => unit.IsInState(UnitState.Idle));

    private static readonly StatType[] _stats =
        [StatType.Armor, StatType.Shield, StatType.FixedArmor, StatType.Attack, StatType.Movement, StatType.Range, StatType.BlockChance, StatType.BlockDamage, StatType.CriticalChance, StatType.CriticalDamage];

    /// <summary>Finds wrong values that players would read about units and tiles during a battle.</summary>
    private static IEnumerable<string> WrongValues(KalnMainView view)
    {
        var state = view.Runner.Match.GetState();
        var effects = state.GetAllWith<EffectComponent>().Where(effect => !StaticBattleRules.Effect.IsInvisible(effect.GetComponent<EffectComponent>().EffectType)).ToList();
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
        {
            if (view.GameViews.GetUnitView(unit.Id) is not { } shown) continue;
            // Units under the ground have no tiles.
            var astray = shown.Tiles.Count > 0 ? shown.Position - shown.CalculatePositionBasedOnCurrentTiles() : default;
            if ((astray with { Y = 0 }).Length() > Unseen) yield return $"shows {unit.GetUnitId()} beside the tiles where it stands";
            if (MathF.Abs(astray.Y) > Unseen) yield return $"shows {unit.GetUnitId()} {(astray.Y > 0 ? "above" : "below")} the tiles where it stands, by {MathF.Abs(astray.Y):0.0}";
            (string Name, int Real, int Shown)[] values =
            [
                .. _stats.Select(stat => ($"{stat}", unit.GetStat(stat, StatPart.Current), shown.GetCurrentStatAmount(stat))),
                ("health", unit.GetStat(StatType.Health, StatPart.Current), shown.Health), ("highest health", unit.GetStat(StatType.Health, StatPart.Maximum), shown.MaximumHealth),
                ("members", Standing(unit.GetNumberOfMembers()), Standing(shown.AliveMembers)), ("owner", (int)unit.GetCurrentOwnerEntityId(), (int)shown.PlayerEntityId),
            ];
            foreach (var (name, real, seen) in values)
                if (real != seen) yield return $"shows {name} of {unit.GetUnitId()} as {seen}, not {real}";
            foreach (var fault in WrongTurns(effects, unit, id => shown.Effects.GetValueOrDefault(id)?.RemainingTurns)) yield return fault;
        }
        foreach (var tile in view.GameViews.GetAllTiles())
            foreach (var fault in WrongTurns(effects, state.Get(tile.Id)!, id => tile.Effects.GetValueOrDefault(id)?.RemainingTurns)) yield return fault;
    }

    /// <summary>A squad whose last member was saved from death may count 0 members until the next blow, but shows one.</summary>
    private static int Standing(int members) => Math.Max(1, members);

    private static IEnumerable<string> WrongTurns(List<IEntity> effects, IEntity bearer, Func<EntityId, int?> shown)
    {
        foreach (var effect in effects)
            if (effect.GetComponent<EffectComponent>() is { HasTurns: true } it && it.AppliedTargetIds.Contains(bearer.Id) && shown(effect.Id) != it.RemainingTurns)
                yield return $"shows {it.EffectType} on {bearer} for {shown(effect.Id)} turns, not {it.RemainingTurns}";
    }

    private static string Describe(AUnitView unit) =>
        $"{unit.UnitId} {unit.Id} is {unit.State}{(unit.IsDead() ? " and dead" : "")}, moves like {(unit.PooledView?.animator is { Ready: true } animator ? animator.Current.Clip?.Name : "nothing")}";

    private static string? Differ<T>(IEnumerable<T> real, IEnumerable<T> shown) =>
        real.SequenceEqual(shown) ? null : $"\nthere are {string.Join(", ", real)}; shown are {string.Join(", ", shown)}";
}
