using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Tells what would come of a plan: tries it out in a second battle, in which the computer plays on for everybody until the player's next turn.
/// Luck is drawn anew, so that nobody knows more than a person could.
/// </summary>
public sealed class LookAhead(KalnRunner runner)
{
    private const int Tries = 2, MaxTurns = 12;

    /// <summary>Where somebody falls or nearly does, luck decides, and two tries say little about it.</summary>
    private const int TriesInDanger = 6;
    private const double NearlyFallen = 0.15;

    /// <summary>Some tenths of a millisecond, after which the search may pause.</summary>
    private const int StepsAtOnce = 32;

    /// <summary>Half of what a unit is worth goes with its health, the rest with its life.</summary>
    private const double OwnUnit = 2, EnemyUnit = 1, Defeat = 100;

    /// <summary>
    /// A trial ends before the blows that a badly wounded unit will no longer get away from. So the share that a unit has lost counts once more, squared:
    /// wounds are better spread over many, and the frailest does not run ahead.
    /// </summary>
    private const double DeepWounds = 3;

    /// <summary>For each who stands where a blow is announced: others may prevent it in a trial, and then do something else.</summary>
    private const double Announced = 0.6;

    /// <summary>For each who stands in fire, on top of what it costs: it looks like a blunder, so a blow has to be well worth it.</summary>
    private const double Burning = 0.3;

    /// <summary>
    /// For each who goes before all that could take more: what comes of it is mostly seen later than in a trial, and looks careless even where nothing does.
    /// </summary>
    private const double Ahead = 0.25;

    /// <summary>So much more health makes the difference.</summary>
    private const double Hardier = 1.2;

    /// <summary>An enemy who is as hard to beat as many counts for as many.</summary>
    private const double SmallestEnemy = 0.5, LargestEnemy = 6;

    /// <summary>In a race for damage a unit is worth what it can still deal: in each round to come, this share of the usual health.</summary>
    private const double DamageOfARound = 0.12;

    /// <summary>Blows at a boss's helpers earn nothing, but clear the way.</summary>
    private const double BossHelper = 0.25;

    private readonly Luck _luck = new();
    private TrialBattle? _trial;
    private bool _wasDangerous;

    /// <summary>Whether somebody fell or nearly did in the latest plan's trials.</summary>
    public bool SawDanger { get; private set; }

    /// <summary>How many rounds follow this one where all that counts is the damage dealt until then. None in other battles.</summary>
    public int? GetRoundsLeftOfRace()
    {
        var conditions = runner.Configuration!.Victory.VictoryConditions;
        if (!conditions.ContainsKey(VictoryConditionType.MainPlayerHasNoHeroesAndSummons) || runner.InternalBattleQuery.GetMaxRounds() is not { } rounds) return null;
        var state = runner.Match.GetState();
        return Math.Max(0, rounds - 1 - state.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(state.GetCurrentPlayerEntityId()));
    }

    /// <summary>Whether the player's side has at least twice as much health left as its enemies.</summary>
    public bool IsAsGoodAsWon()
    {
        var state = runner.Match.GetState();
        var player = state.GetCurrentPlayerEntityId();
        int lead = 0;
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
            if (Counts(unit, state)) lead += unit.GetStat(StatType.Health, StatPart.Current) * (unit.IsEnemy(player, state) ? -2 : 1);
        return lead >= 0;
    }

    /// <summary>To be stepped to its end. The last value counts, and is none if the plan cannot be tried.</summary>
    public IEnumerator<double?> Judge(IReadOnlyList<IInputMessage> plan)
    {
        double sum = 0, usualHealth = GetUsualHealth();
        int tries = Tries;
        SawDanger = false;
        for (int i = 0; i < tries; i++)
        {
            _luck.Begin(i);
            using var steps = Play(plan, usualHealth);
            double? worth = null;
            while (Advance(steps))
            {
                worth = steps.Current;
                yield return null;
            }
            if (_trial == null) yield break;
            sum += worth ?? 0;
            if (!_wasDangerous) continue;
            SawDanger = true;
            tries = TriesInDanger;
        }
        yield return sum / tries;
    }

    private bool Advance(IEnumerator<double?> steps)
    {
        try
        {
            return steps.MoveNext();
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            TrialBattle.Report(e, runner);
            _trial = null;
            return false;
        }
    }

    private IEnumerator<double?> Play(IReadOnlyList<IInputMessage> plan, double usualHealth)
    {
        var trial = (_trial ??= new(runner, _luck)).Stand();
        var state = trial.Match.GetState();
        var player = state.GetCurrentPlayerEntityId();
        int friends = GetFriends(state, player).Count();
        foreach (var message in plan) trial.Apply(message);
        int marked = GetFriends(state, player).Count(unit => unit.GetMainTile(state) is { } tile && Threats.IsAnnounced(state, tile, unit));
        int burning = GetFriends(state, player).Count(unit =>
            unit.GetMainTile(state)?.HasEffect(state, EffectType.Fire, onlyActive: false) == true && !trial.InternalBattleQuery.IsUnitImmuneTo(unit, EffectType.Fire));
        yield return null;
        int turn = StartedTurns(), ahead = 0;
        for (int i = 0; i < MaxTurns && !state.IsMatchFinished() && StartedTurns() == turn; i++)
        {
            var steps = trial.AiControl.RunComputerActionsForPlayer(state.GetCurrentPlayerEntityId());
            for (int step = 1; steps.MoveNext(); step++)
                if (step % StepsAtOnce == 0) yield return null;
            if (i == 0) ahead = CountAhead(state, player);
        }
        _wasDangerous = GetFriends(state, player).Count(unit => GetShareLeft(unit) >= NearlyFallen) < friends;
        yield return GetRoundsLeftOfRace() is { } rounds
            ? GetDamageDealt(state, player) / usualHealth
                + rounds * DamageOfARound * (GetFriends(state, player).Sum(unit => (1 + GetShareLeft(unit)) / 2) - (marked * Announced + burning * Burning) / OwnUnit)
            : GetWorth(state, player, usualHealth) - marked * Announced - burning * Burning - ahead * Ahead;

        int StartedTurns() => state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player);
    }

    /// <returns>How many of the player's units stand nearer to the enemies than all hardier ones.</returns>
    private static int CountAhead(IMatchState state, EntityId player)
    {
        List<CubeCoordinate> enemies = [.. state.GetPool(EntityPool.AliveUnits).Where(unit => Counts(unit, state) && unit.IsEnemy(player, state)).Select(GetPlace).OfType<CubeCoordinate>()];
        if (enemies.Count == 0) return 0;
        List<(int Health, int Distance)> friends = [];
        foreach (var unit in GetFriends(state, player))
            if (GetPlace(unit) is { } place) friends.Add((unit.GetStat(StatType.Health, StatPart.Maximum), enemies.Min(place.Distance)));
        return friends.Count(it => friends.FindAll(other => other.Health > it.Health * Hardier) is { Count: > 0 } hardier && hardier.TrueForAll(other => other.Distance > it.Distance));

        // Some are under the ground.
        CubeCoordinate? GetPlace(IEntity unit) => unit.GetMainTile(state)?.GetCoordinates().ToCubeCoordinate();
    }

    /// <summary>Of those whom the player leads now.</summary>
    private double GetUsualHealth()
    {
        var state = runner.Match.GetState();
        var player = state.GetCurrentPlayerEntityId();
        return state.GetPool(EntityPool.AliveUnits).Where(unit => Counts(unit, state) && unit.GetCurrentOwnerEntityId() == player)
            .Select(unit => (double)unit.GetStat(StatType.Health, StatPart.Maximum)).DefaultIfEmpty(1).Average();
    }

    private static double GetWorth(IMatchState state, EntityId player, double usualHealth)
    {
        double worth = state.IsMatchFinished() && state.GetMatch().WinnerId != player ? -Defeat : 0;
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
        {
            if (!Counts(unit, state)) continue;
            double most = Math.Max(1, unit.GetStat(StatType.Health, StatPart.Maximum));
            double left = (1 + GetShareLeft(unit)) / 2;
            double lost = 1 - GetShareLeft(unit);
            worth += unit.IsEnemy(player, state)
                ? -left * EnemyUnit * Math.Clamp(most / usualHealth, SmallestEnemy, LargestEnemy)
                : left * OwnUnit + (1 - lost * lost) * DeepWounds;
        }
        return worth;
    }

    private double GetDamageDealt(IMatchState state, EntityId player)
    {
        bool hasBoss = runner.Configuration!.Victory.VictoryConditions.ContainsKey(VictoryConditionType.KillEnemyBossUnit);
        return state.GetPool(EntityPool.AliveUnits).Concat(state.GetPool(EntityPool.DeadUnits)).Where(unit => unit.IsEnemy(player, state)).Sum(unit =>
        {
            var health = unit.GetComponent<HealthComponent>();
            return (health.InitialValue - health.CappedRemainingValue) * (hasBoss && !unit.IsBoss() ? BossHelper : 1);
        });
    }

    private static IEnumerable<IEntity> GetFriends(IMatchState state, EntityId player) =>
        state.GetPool(EntityPool.AliveUnits).Where(unit => Counts(unit, state) && !unit.IsEnemy(player, state));

    private static double GetShareLeft(IEntity unit) => unit.GetStat(StatType.Health, StatPart.Current) / Math.Max(1.0, unit.GetStat(StatType.Health, StatPart.Maximum));

    private static bool Counts(IEntity unit, IMatchState state) => !unit.HasTrait(UnitTrait.Summon) && !unit.IsIrrelevantObject() && !unit.CurrentOwnerIsEnvironment(state);

    /// <summary>The same for each plan that is compared.</summary>
    private sealed class Luck : IPseudoRNG
    {
        private IntBasedMersenneTwister _random = new(0, recordStacktrace: false);

        public int Seed => _random.Seed;
        public void Begin(int seed) => _random = new(seed, recordStacktrace: false);
        public int Next(int n) => _random.Next(n);
        public int Next(int min, int max) => _random.Next(min, max);
        public Fix64 Next(Fix64 min, Fix64 max) => _random.Next(min, max);
        public bool NextBool(Fix64 probability) => _random.NextBool(probability);
        public bool NextBool(int probability) => _random.NextBool(probability);
        public T NextElement<T>(IList<T> list) => _random.NextElement(list);
        public void AddListener(IRngEventListener? listener) { }
    }
}
