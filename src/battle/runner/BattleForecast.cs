using KalnCore;

namespace KalnBattle;

/// <summary>The forecast of what an ability would do to one unit.</summary>
/// <param name="Least">The least total loss of health and shield; negative when the unit would gain some.</param>
/// <param name="IsChanged">Whether the unit would gain or lose an effect.</param>
/// <param name="MayBurn">Whether the unit's tile may catch fire, which costs health later.</param>
public readonly record struct UnitForecast(EntityId Unit, int Health, int Shield, int Least, int Most, bool IsChanged, bool MayBurn = false)
{
    /// <summary>The range of the health that the unit would lose; never negative.</summary>
    public (int Least, int Most) OfHealth { get; init; }
    public (int Least, int Most) OfShield { get; init; }

    /// <summary>The least health that the unit would lose if no hit were blocked.</summary>
    public int LeastUnlessBlocked { get; init; }

    /// <summary>The least shield that the unit would lose if no hit were blocked.</summary>
    public int LeastOfShieldUnlessBlocked { get; init; }

    /// <summary>Whether a critical hit is possible, which would take more than this forecast says.</summary>
    public bool MightBeCritical { get; init; }

    /// <summary>Whether the unit could use one of its abilities once more.</summary>
    public bool GetsAbilityBack { get; init; }

    /// <summary>The greatest loss of health with critical hits; 0 when none is possible.</summary>
    public int MostIfCritical { get; init; }

    /// <summary>Whether the damage would be an overkill, after which the unit cannot revive or explode.</summary>
    public bool IsOverkill { get; init; }

    /// <summary>Whether the unit may die and revive at once. Its whole health and shield count as lost then.</summary>
    public bool MayRise { get; init; }

    public bool WillFall => Least >= Health + Shield;
    public bool WillDie => WillFall && !MayRise;
    public bool IsHurt => Most > 0;
    public bool IsHelped => !IsHurt && (Least < 0 || IsChanged || GetsAbilityBack);

    /// <summary>Whether this forecast differs from the plain prediction of the attack in a way that matters: more or less damage is possible, or the target may revive.</summary>
    public bool Corrects(in DamagePredictionResult blow)
    {
        var (least, most) = (blow.HealthDamage.Min + blow.ShieldDamage.Min, blow.HealthDamage.Max + blow.ShieldDamage.Max);
        return Least > least || Most > most || Most < Math.Min(most, Health + Shield) || LeastUnlessBlocked < Math.Min(Health, blow.HealthDamage.Min)
            || LeastOfShieldUnlessBlocked < Math.Min(Shield, blow.ShieldDamage.Min) || blow.WillBeKill && !WillDie || MayRise;
    }
}

/// <summary>
/// Predicts what an ability would do by using it in a second battle, which is a copy of the current one. So every ability is covered, with its explosions, chains and counter-attacks. Several trials with the lowest and the highest damage, and with and without unlikely outcomes such as blocks or extra hits, give the range of the result. Critical hits are only reported as possible. The worst case is reported only for units of the caster's own side.
/// </summary>
public sealed class BattleForecast(KalnRunner runner)
{
    private const int Trials = 6, RoughTrials = 2, TrialsOfHarm = 12;

    /// <summary>The trials of random choices end after this many in a row without a new result, and after this many in all.</summary>
    private const int KnownChoices = 6, MostChoices = 40;

    private const int MostWeakBlows = 8;

    /// <summary>The number of random choices that are tried for an enemy's ability. It is small, because a forecast that found every projectile on one unit would make each tile look deadly.</summary>
    private const int StrikeChoices = 6;

    /// <summary>The number of tiles that are compared as starting points of an enemy's attack. Large boards have many such tiles, which differ little.</summary>
    private const int PlacesCompared = 24;
    private const int TrialsOfDecisions = 24;

    /// <summary>More health than any attack can take.</summary>
    private const int Plenty = 1_000_000;

    private readonly ExpectedOutcome _random = new();
    private readonly Dictionary<EntityId, UnitForecast> _outcomes = [];
    private readonly HashSet<EntityId> _ground = [];
    private readonly IMatchState _battle = runner.Match.GetState();
    private readonly Decisions _decisions = new();
    private TrialBattle? _trial;

    /// <summary>Steppable units, such as mines and crates, that the caster destroys on its way to the tile.</summary>
    private readonly HashSet<EntityId> _steppedOn = [];

    /// <summary>The effects on each unit just before the ability is used. The move before it has already changed some of them, and this change must not count.</summary>
    private readonly Dictionary<EntityId, (int Own, int Hostile)> _effectsBefore = [];

    /// <inheritdoc cref="KalnRunner.Changes"/>
    public int Changes => runner.Changes;

    /// <summary>The tiles on which the last predicted ability would leave an effect, such as fire or the mark of a later attack.</summary>
    public IReadOnlyCollection<EntityId> Ground => _ground;

    /// <summary>The tile to which the last predicted ability would move the caster; null when the caster stays, or when several tiles are possible.</summary>
    public EntityId? Landing { get; private set; }

    /// <summary>Whether the last predicted ability would win the battle in every trial.</summary>
    public bool IsVictory { get; private set; }

    /// <summary>Whether the last predicted ability would lose the battle in every trial, for example because the caster's last hero becomes a spirit.</summary>
    public bool IsDefeat { get; private set; }

    /// <summary>The unit that the target of the last predicted ability would attack, if the ability makes it attack; null when it does not, or when the choice is random.</summary>
    public EntityId? Struck { get; private set; }

    /// <param name="from">The tile to which the caster would move first; null when it stays.</param>
    /// <param name="isRough">Whether fewer trials are enough, because the results are only compared with each other.</param>
    /// <returns>The forecasts of all affected units, sorted by id; empty when the ability cannot be tried.</returns>
    public List<UnitForecast> Predict(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability, bool isRough = false)
    {
        _outcomes.Clear();
        _ground.Clear();
        Landing = Struck = null;
        IsVictory = IsDefeat = false;
        try
        {
            _decisions.Count = 0;
            var (isVictory, isDefeat, isTrusting, isChosen, mayBlock, mayBeCritical, hangsOnSeed, draws, liesBetween) = (true, true, false, false, false, false, false, 0, false);
            List<(IEntity Unit, int Lost)> hurt = [];
            for (var i = 0; i < (isRough ? RoughTrials : Trials); i++)
            {
                // All further trials would give the same result.
                if (i > 0 && !hangsOnSeed && (i > 1 || draws == 0)) break;
                _random.Begin(i / 2, highest: i % 2 == 1);
                var state = Play(caster, from, target, ability);
                Compare(state, caster, target, isFirst: i == 0);
                FindGround(state);
                var end = state.Get(caster.Id) is { } after && !after.IsDead(state) ? after.GetMainTile(state)?.Id : null;
                Landing = i == 0 || end == Landing ? end : null;
                var struck = FindStruck(target.GetUnit(_battle), state);
                Struck = i == 0 || struck == Struck ? struck : null;
                isVictory = isVictory && IsWonBy(caster, state);
                isDefeat = isDefeat && state.IsMatchFinished() && !IsWonBy(caster, state);
                isTrusting |= _random.HasTrusted;
                isChosen |= _random.HasChosen;
                mayBlock |= _random.MightBlock;
                mayBeCritical |= _random.MightBeCritical;
                hangsOnSeed |= _random.HangsOnSeed;
                if (i == 0)
                {
                    draws = _random.Draws;
                    foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
                        if (Measure(unit, state).Most is > 0 and var lost) hurt.Add((unit, lost));
                }
                // A unit that dies from strong hits may still act after weaker ones. Then damage between the two extremes can give other results, too.
                else if (i == 1) liesBetween = hurt.Exists(it => Measure(it.Unit, state).Most < it.Lost || IsGone(it.Unit, state) && it.Lost < GetLeft(it.Unit, _battle));
            }
            IsDefeat = isDefeat;
            if (Landing == (from ?? caster.GetMainTile(_battle))?.Id) Landing = null;
            if (isTrusting)
            {
                // What is likely but not certain does not count for the least damage, because a certain death must not depend on it.
                _random.Begin(0, highest: false, onlyCertain: true);
                var state = Play(caster, from, target, ability);
                Compare(state, caster, target, isFirst: false);
                isVictory = isVictory && IsWonBy(caster, state);
            }
            if (mayBlock)
            {
                // The same applies where a block could save a unit. It lowers the least damage to all other units as well.
                _random.Begin(0, highest: false, onlyCertain: true, mayBlock: true);
                var state = Play(caster, from, target, ability);
                foreach (var unit in _outcomes.Values.Where(it => it.IsHurt).ToList())
                    if (!IsGone(_battle.Get(unit.Unit)!, state)) _outcomes[unit.Unit] = Join(unit, Measure(_battle.Get(unit.Unit)!, state)) with
                    {
                        LeastUnlessBlocked = unit.LeastUnlessBlocked, LeastOfShieldUnlessBlocked = unit.LeastOfShieldUnlessBlocked,
                    };
            }
            _random.Begin(0, highest: true, whateverCan: true);
            var worst = Play(caster, from, target, ability);
            // A strong hit may leave no targets to choose from, and a weak one several.
            isChosen |= _random.HasChosen;
            FindDangers(worst, caster);
            FindGround(worst, isOnlyFire: true);
            if (isVictory)
            {
                // The victory is certain only if blocked and missed hits cannot prevent it.
                _random.Begin(0, highest: false, whateverCan: true);
                IsVictory = IsWonBy(caster, Play(caster, from, target, ability));
            }
            isChosen &= !isRough;
            if (!isRough) TryLuck(caster, from, target, ability, liesBetween ? draws : 0);
            if (isChosen)
            {
                TryChoices(caster, from, target, ability);
                TryPlaces(caster, from, target, ability);
            }
            // Random targets may have spared a friend in all trials so far, and several hits may have been spread over more units than necessary. Blocks are not forced here, because they would hide such damage.
            if (isChosen || !isRough && _outcomes.Values.Any(unit => unit.IsHurt && unit.Unit != caster.Id && !_battle.Get(unit.Unit)!.IsEnemy(caster, _battle)))
                for (var i = 0; i < TrialsOfHarm; i++)
                {
                    _random.Begin(Trials / 2 + i, highest: i % 2 == 0, picksAny: true);
                    FindHarmOfFriends(Play(caster, from, target, ability), caster);
                }
            if (_decisions.Count > 0 && !isRough) TryDecisions(caster, from, target, ability);
            if (mayBeCritical && !isRough) FindCriticals(caster, from, target, ability);
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            _outcomes.Clear();
        }
        return [.. _outcomes.Values.Where(unit => unit.Most != 0 || unit.Least != 0 || unit.IsChanged || unit.GetsAbilityBack || unit.MayBurn).OrderBy(unit => unit.Unit)];
    }

    /// <summary>The forecast of the last predicted ability for one unit, even if nothing would happen to it.</summary>
    /// <returns>Null when the ability could not be tried.</returns>
    public UnitForecast? Find(IEntity unit) => _outcomes.TryGetValue(unit.Id, out var outcome) ? outcome : null;

    /// <summary>Tries the ability with all unlikely outcomes except critical hits and blocks.</summary>
    /// <param name="draws">The number of random amounts in the ability if damage between the extremes may give other results; otherwise 0.</param>
    private void TryLuck(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability, int draws)
    {
        _random.Begin(0, highest: true, whateverCan: true, isBlowPlain: true);
        Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
        // Units that survive weak hits are hit once more, and may strike back once more.
        _random.Begin(0, highest: false, whateverCan: true, isBlowPlain: true);
        Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
        // A unit that survives a weak hit may answer with a strong one.
        for (var weak = 1; weak < Math.Min(draws, MostWeakBlows); weak++)
        {
            _random.Begin(0, highest: true, weakBlows: weak);
            Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
        }
    }

    private void FindCriticals(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        _random.Begin(0, highest: false, isBlowPlain: true);
        var state = Play(caster, from, target, ability);
        List<(IEntity Unit, int Lost)> plain = [.. _battle.GetPool(EntityPool.AliveUnits).Select(unit => (unit, Measure(unit, state).Most))];
        _random.Begin(0, highest: false, isBlowPlain: true, isCritical: true);
        state = Play(caster, from, target, ability);
        foreach (var (unit, lost) in plain)
            if (Measure(unit, state).Most > lost) _outcomes[unit.Id] = _outcomes[unit.Id] with { MightBeCritical = true };
        _random.Begin(0, highest: true, isBlowPlain: true, isCritical: true);
        state = Play(caster, from, target, ability);
        foreach (var (unit, _) in plain)
            if (_outcomes[unit.Id].MightBeCritical) _outcomes[unit.Id] = _outcomes[unit.Id] with { MostIfCritical = Measure(unit, state).OfHealth.Most };
    }

    /// <summary>Tries different random targets, so that each possible one is hit in some trials and spared in others.</summary>
    private void TryChoices(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        _random.ForgetChoices();
        for (int i = 0, known = 0; i < MostChoices && known < KnownChoices; i++)
        {
            _random.Begin(i, highest: i % KnownChoices != 0, whateverCan: i % 2 == 1, triesChoices: true, isBlowPlain: true);
            Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
            known = _random.IsNewChoice() ? 0 : known + 1;
        }
    }

    /// <summary>Tries random tiles as far from each hurt unit as possible, and as near as possible.</summary>
    private void TryPlaces(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        foreach (var hurt in _outcomes.Values.Where(unit => unit.IsHurt).ToList())
        {
            var unit = _battle.Get(hurt.Unit);
            _random.Begin(0, highest: false, onlyCertain: true, isBlowPlain: true, prefers: GetDistance);
            Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
            _random.Begin(0, highest: true, whateverCan: true, isBlowPlain: true, prefers: it => -GetDistance(it));
            Compare(Play(caster, from, target, ability), caster, target, isFirst: false);

            int GetDistance(IEntity it) => runner.InternalBattleQuery.GetDistance(_battle.Get(it.Id), unit);
        }
    }

    /// <summary>Tries damage of all strengths, because units that act by themselves within the ability decide anew after each hit.</summary>
    private void TryDecisions(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        for (var i = 0; i < TrialsOfDecisions; i++)
        {
            _random.Begin(i, highest: false, isBlowPlain: true, drawsAll: true);
            Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
        }
    }

    /// <summary>The bonuses and penalties of the ability's last hit on the target.</summary>
    /// <param name="from">The tile to which the caster would move first; null when it stays.</param>
    /// <param name="target">The unit that is hit. It may also be one of several units that an ability around its caster hits.</param>
    /// <returns>Null when only the damage of the ability itself counts.</returns>
    public List<DamageBonus>? FindModifiers(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        try
        {
            _random.Begin(0, highest: false);
            var trial = StandAt(caster, from);
            var state = trial.Match.GetState();
            var struck = state.Get(target.Id)!;
            var unit = struck.GetComponent<UnitComponent>();
            // A hit of an earlier attack may still be stored here.
            unit.PendingHit = null;
            var standing = state.Get(caster.Id)!;
            Use(trial, standing, runner.InternalBattleQuery.GetAbilityTargetingOptions(ability).IsSelfCasting ? standing : struck, ability);
            return unit.PendingHit?.Modifiers;
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return null;
        }
    }

    /// <summary>The chance of a critical hit in percent, including all effects at the caster's new tile.</summary>
    /// <inheritdoc cref="Predict"/>
    public int GetCritChance(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        if (from != null && from.Id != caster.GetMainTile(_battle)?.Id)
        {
            try
            {
                _random.Begin(0, highest: false);
                var trial = StandAt(caster, from);
                var state = trial.Match.GetState();
                return trial.DamagePrediction.GetCritChance(state.Get(caster.Id)!, state.Get(target.Id)!, ability);
            }
            catch (Exception e) when (TrialBattle.IsFailure(e))
            {
                GiveUpTrial(e);
            }
        }
        return runner.DamagePrediction.GetCritChance(caster, target, ability);
    }

    /// <summary>Finds a friend that can attack an enemy now, but could not reach it any more because of the effects that the ability leaves on tiles.</summary>
    /// <returns>Null when no friend is blocked.</returns>
    public IEntity? FindHeldUp(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        if (_ground.Count == 0) return null;
        try
        {
            List<(IEntity Friend, List<IEntity> Enemies)> ready = [.. _battle.GetPool(EntityPool.AliveUnits)
                .Where(it => it.Id != caster.Id && it.GetCurrentOwnerEntityId() == caster.GetCurrentOwnerEntityId() && !it.IsSteppable() && !it.IsMultiTileUnit() && it.HasActionLeft() && !it.DidAttack())
                .Select(it => (it, FindEnemies(runner, it)))];
            _random.Begin(0, highest: false);
            var trial = StandAt(caster, from);
            var state = trial.Match.GetState();
            Use(trial, state.Get(caster.Id)!, state.Get(target.Id)!, ability);
            trial.InvalidateCaches();
            return ready.Find(it => state.Get(it.Friend.Id) is { } friend && !friend.IsDead(state) && it.Enemies.Exists(Stays)
                && FindEnemies(trial, friend) is var left && it.Enemies.Exists(enemy => Stays(enemy) && !left.Exists(other => other.Id == enemy.Id))).Friend;

            bool Stays(IEntity enemy) => !IsGone(enemy, state) && state.Get(enemy.Id)!.GetMainTileId(state) == enemy.GetMainTileId(_battle);
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return null;
        }

        static List<IEntity> FindEnemies(KalnRunner battle, IEntity unit) =>
            [.. battle.InternalBattleQuery.GetAllValidTargetsFromAllPossibleMovementTiles(unit, unit.GetNormalAttackType()).AllTargets.Where(it => it.IsUnit() && it.IsEnemy(unit, battle.Match.GetState()))];
    }

    /// <summary>
    /// Predicts the strongest attack of an enemy on the unit if the unit stood on the tile. The enemy's normal attack and all its available abilities are
    /// tried, each from the best tile next to the unit and from the best one farther away. Critical hits are left out. The damage may exceed the unit's health.
    /// </summary>
    /// <param name="places">The tiles that the enemy could reach.</param>
    /// <param name="position">The tiles from which an enemy that covers several tiles would attack; null when it stays.</param>
    /// <returns>The strongest ability, its damage, and the additional damage of its effects, such as fire, at the start of the unit's next turn. Afar is the greatest
    /// damage of attacks after which the enemy does not stand next to the unit. Null when the unit cannot stand on the tile, or when nothing would harm it.</returns>
    public (ActiveAbilityType Ability, int Most, int Later, int Afar)? PredictStrike(IEntity unit, IEntity tile, IEntity enemy, IReadOnlyList<IEntity> places, UnitPosition? position = null)
    {
        var laterAnyway = 0;
        try
        {
            if (StandOn(unit, tile, highest: true) is var (calm, _, standing, _)) laterAnyway = FindLater(calm, standing);
            var hardest = FindHardest(mayOthersFall: false);
            if (hardest is { Most: 0, Later: 0 }) hardest = FindHardest(mayOthersFall: true);
            return hardest is { Most: 0, Later: 0 } ? null : hardest;
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return null;
        }

        (ActiveAbilityType Ability, int Most, int Later, int Afar) FindHardest(bool mayOthersFall)
        {
            if (StandOn(unit, tile, highest: true) is not var (trial, state, struck, place)) return default;
            var (hardest, blow, whole, afar) = (default(ActiveAbilityType), 0, 0, 0);
            foreach (var (ability, from, target, spreadsTo) in FindWays(trial, state.Get(enemy.Id)!, struck, place, [.. places.Select(it => state.Get(it.Id)!)], mayOthersFall))
            {
                var most = Strike(ability, from, target);
                if (most.Blow == 0 && spreadsTo is { } next) most = Harder(most, Strike(ability, from, next));
                // Some abilities only prepare the ground or the target for a second unit with the same ability.
                if (most.Blow == 0 && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability) && HasAnother(ability)) most = Harder(most, Strike(ability, from, target, isPrepared: true));
                (blow, afar) = (Math.Max(blow, most.Blow), Math.Max(afar, most.Afar));
                if (most.Whole > whole) (hardest, whole) = (ability, most.Whole);
            }
            return (hardest, blow, whole - blow, afar);
        }

        static (int Blow, int Whole, int Afar) Harder((int Blow, int Whole, int Afar) one, (int Blow, int Whole, int Afar) other) =>
            (Math.Max(one.Blow, other.Blow), Math.Max(one.Whole, other.Whole), Math.Max(one.Afar, other.Afar));

        bool HasAnother(ActiveAbilityType ability) => _battle.GetPool(EntityPool.AliveUnits).Any(
            other => other.Id != enemy.Id && other.GetCurrentOwnerEntityId() == enemy.GetCurrentOwnerEntityId() && other.GetComponent<ActiveAbilityComponent>().GetOrNull(ability)?.CanCurrentlyBeUsed == true);

        // Blow is the damage of the ability, and Whole also includes the later damage of its effects. Afar is 0 if the enemy then stands next to the unit.
        (int Blow, int Whole, int Afar) Strike(ActiveAbilityType ability, EntityId? from, EntityId target, bool isPrepared = false)
        {
            var (most, isKilled) = TryWithAndWithoutLuck(isEndless: false);
            // Attacks that take a share of the health give useless numbers with this much health.
            return isKilled && TryWithAndWithoutLuck(isEndless: true).Lost is { Blow: < Plenty / 100 } all ? Harder(most, all) : most;

            ((int Blow, int Whole, int Afar) Lost, bool IsKilled) TryWithAndWithoutLuck(bool isEndless)
            {
                var hardest = Try(isEndless, whateverCan: true);
                var isChosen = _random.HasChosen && (hardest.Lost.Blow == 0 || ability != runner.Configuration!.DefaultActiveAbility);
                // Unlikely outcomes include that the unit evades the attack, or that another unit takes the damage for it.
                if (_random.MightGoOtherwise) TakeHarder(Try(isEndless, whateverCan: false));
                if (!isChosen) return hardest;
                // Projectiles may hit random targets, and some of them may hit this unit.
                _random.ForgetChoices();
                for (var i = 0; i < StrikeChoices; i++) TakeHarder(Try(isEndless, whateverCan: true, triesChoices: true));
                return hardest;

                void TakeHarder(((int Blow, int Whole, int Afar) Lost, bool IsKilled) other) => hardest = (Harder(hardest.Lost, other.Lost), hardest.IsKilled || other.IsKilled);
            }

            ((int Blow, int Whole, int Afar) Lost, bool IsKilled) Try(bool isEndless, bool whateverCan, bool triesChoices = false)
            {
                if (StandOn(unit, tile, highest: true) is not var (trial, state, struck, _)) return default;
                var striker = state.Get(enemy.Id)!;
                var health = struck.GetComponent<HealthComponent>();
                var (whole, shieldBefore) = (health.RemainingValue, struck.GetStat(StatType.Shield, StatPart.Current));
                // The unit may already be wounded by then, which makes some attacks stronger.
                var before = health.RemainingValue = isEndless ? whole + Plenty : Math.Clamp(health.CurrentMaximumValue - 1, 1, whole);
                health.HasDiedOnce = false;
                _random.Begin(0, highest: true, whateverCan, onlyCertain: !whateverCan, triesChoices: triesChoices, isBlowPlain: true);
                if (from is { } at)
                {
                    // A unit on the tile is removed, as it may have moved away or died by then.
                    if (state.Get(at).GetUnit(state) is { } other && other.Id != enemy.Id) trial.OperationProcessor.RemoveUnitFromTiles(other, removeTileFromUnit: true);
                    if (!Come(trial, striker, state.Get(at)!, struck)) return default;
                }
                if (position?.Tiles is { } feet)
                {
                    List<IEntity> standing = feet.ConvertAll(foot => state.Get(foot.Id)!);
                    foreach (var foot in standing)
                        if (foot.GetUnit(state) is { } other && other.Id != enemy.Id) trial.OperationProcessor.RemoveUnitFromTiles(other, removeTileFromUnit: true);
                    trial.OperationProcessor.SetUnitPosition(striker, standing, resetPreviousTile: true);
                    trial.InvalidateCaches();
                }
                // After an ability that does not target the unit, the enemy may attack a unit of its choice. Here it has to choose this one.
                if (striker.TryGetComponent(out AttackComponent? attack) && _battle.Get(target) is { } aim && (aim.IsTile() ? ability == ActiveAbilityType.ExemplarOfTheMesharo : !aim.IsEnemy(enemy, _battle)))
                    attack.OnlyTargets = [unit.Id];
                if (isPrepared) Use(trial, striker, state.Get(target)!, ability);
                // This ability needs a friend next to the unit, which may stand there by then.
                if (!struck.IsDead(state) && !striker.IsDead(state)) Use(trial, striker, state.Get(target)!, ability, isAllowed: ability == ActiveAbilityType.ExemplarOfTheMesharo);
                // An enemy with this ability attacks once more when it dies.
                if (striker.HasTriggeredAbility(TriggeredAbilityType.FinalJustice) && !struck.IsDead(state) && !striker.IsDead(state)) Use(trial, striker, struck, striker.GetNormalAttackType());
                // Some units revive with more health than before, so a death counts as the loss of all health.
                var blow = (health.HasDiedOnce ? whole : Math.Max(0, before - health.RemainingValue)) + Math.Max(0, shieldBefore - struck.GetStat(StatType.Shield, StatPart.Current));
                // If the tile is already burning, an attack without damage has added nothing.
                var later = FindLater(trial, struck);
                // Some other abilities carry the enemy as well, but not always to a tile next to its target.
                var staysBeside = (from is { } began && state.Get(tile.Id)!.GetComponent<ConnectivityComponent>().IsNeighbour(began) || trial.AbilitiesDatabase.GetActive(ability) is { BeginsWithCharge: true } or ALineChargeAbility or DiveAttackAbilityBase)
                    && striker.IsUnit() && striker.GetMainTile(state) is { } end && end.IsNeighbourOf(state.Get(tile.Id)!);
                return ((blow, blow == 0 && later <= laterAnyway ? 0 : blow + later, staysBeside ? 0 : blow), health.HasDiedOnce);
            }
        }
    }

    /// <summary>Moves the enemy to the tile by the longest path, because some attacks become stronger with the distance.</summary>
    /// <returns>Whether the enemy can stand on the tile.</returns>
    private static bool Come(KalnRunner trial, IEntity striker, IEntity place, IEntity struck)
    {
        var state = trial.Match.GetState();
        if (striker.GetMainTile(state) is not { } start || start == place) return Put(trial, striker, place);
        var unit = striker.GetComponent<UnitComponent>();
        if (trial.InternalBattleQuery.WillBeCharging(striker, place, struck)) unit.ChargedEntities.Add(struck.Id);
        unit.TilesMovedThisTurn += striker.GetComponent<MovementComponent>().CurrentValue;
        striker.SetMovedFlag(state);
        if (!Put(trial, striker, place)) return false;
        AbilityEntities entities = new(actor: striker, caster: striker, target: striker, owner: striker, casterTiles: [start], targetTiles: [place]);
        foreach (var ability in striker.GetComponent<TriggeredAbilityComponent>().Abilities.ToList())
            if (trial.AbilitiesDatabase.GetTriggered(ability.Type).Exists(it => it.Reacts(entities, EventTriggerType.UnitAfterMove)))
                trial.OperationProcessor.TriggerAbility(striker, ability.Type, entities, default, ignoreUnitHavingAbility: false);
        return true;
    }

    /// <summary>Whether critical hits or the support of other enemies could cause more damage than these forecasts say.</summary>
    public bool MayAddUp(IEntity unit, IReadOnlyList<ForeseenStrike> strikes)
    {
        return strikes.Any(it => it.Enemy.IsUnit() && it.Enemy.GetStat(StatType.CriticalChance, StatPart.Current) > 0) || _battle.GetPool(EntityPool.AliveUnits).Any(it => it.IsEnemy(unit, _battle) && HelpsOthers(it));

        bool HelpsOthers(IEntity enemy) => enemy.GetComponent<ActiveAbilityComponent>().Abilities.Any(
            it => !StaticBattleRules.ActiveAbility.IsRegularAttack(it.AbilityName) && !runner.InternalBattleQuery.GetAbilityTargetingOptions(it.AbilityName).IsEnemyTargeting);
    }

    /// <summary>Finds the ways to use each of the enemy's abilities: from the best tile next to the unit and from the best one farther away, because different weapons may be used there.</summary>
    /// <param name="mayOthersFall">Whether units that block the enemy's way are treated as dead, if all enemies together could kill them.</param>
    /// <returns>SpreadsTo is the unit's own tile if the ability first hits another target and may then spread to the unit.</returns>
    private static List<(ActiveAbilityType Ability, EntityId? From, EntityId Target, EntityId? SpreadsTo)> FindWays(KalnRunner trial, IEntity enemy, IEntity struck, IEntity tile, IReadOnlyList<IEntity> places, bool mayOthersFall)
    {
        var (state, query) = (trial.Match.GetState(), trial.InternalBattleQuery);
        // An enemy with this attack can also use its usual weapon.
        var (start, normal) = (enemy.GetMainTile(state), enemy.GetNormalAttackType());
        AI.Threats? threats = mayOthersFall ? new(state, query) : null;
        if (mayOthersFall) places = [.. places.Union(places.SelectMany(it => it.TileNeighbours(state)).Where(it => it.GetUnit(state) is { } there && there.IsEnemy(enemy, state)))];
        List<IEntity> free = [.. places.Where(it => it.Id != tile.Id && (it == start || it.GetUnit(state) is not { } there || !there.IsEnemy(enemy, state) || threats?.GetExpectedLoss(there, new(it)) >= 1))
            .OrderByDescending(it => it.GetComponent<TileComponent>().Elevation).ThenByDescending(it => it.IsEmpty())];
        Dictionary<IEntity, int> harm = [];
        // An attack on one of these units may spread to the unit.
        List<IEntity> beside = [.. state.GetPool(EntityPool.AliveUnits).Where(it => it != struck && it.IsEnemy(enemy, state) && it.GetMainTile(state) != null && query.GetDistance(it, tile) <= 2).OrderBy(it => query.GetDistance(it, tile))];
        List<(ActiveAbilityType, EntityId?, EntityId, EntityId?)> ways = [];
        foreach (var entry in enemy.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            var type = entry.AbilityName;
            if (!entry.CanCurrentlyBeUsed || StaticBattleRules.ActiveAbility.IsRegularAttack(type) && type != normal && normal != ActiveAbilityType.ParthianArrowAttack || trial.AbilitiesDatabase.GetActive(type) is not { } active || active.IsDisabled(enemy)) continue;
            var options = query.GetAbilityTargetingOptions(type);
            var isForFriends = (options.Rules & (TargetingRule.TargetIsFriendly | TargetingRule.TargetIsHealable)) == TargetingRule.TargetIsFriendly;
            List<IEntity> targets = options.IsSelfCasting || active is AActiveAbility { LetsTargetAttack: true } ? [enemy]
                : options.IsTileTargeting ? [tile, .. tile.TileNeighbours(state)]
                // Some of these abilities also make the friend attack an enemy.
                : isForFriends ? [.. state.GetPool(EntityPool.AliveUnits).Where(it => it != enemy && !it.IsEnemy(enemy, state))]
                : [struck];
            if (targets.Count == 0) continue;
            if (enemy.IsMultiTileUnit() || enemy.IsMachine())
            {
                ways.Add((type, null, targets[0].Id, null));
                continue;
            }
            var before = ways.Count;
            if (active is ALineChargeAbility or DiveAttackAbilityBase or Kaln_StoopingFalconAbility or RadBombardmentAbility)
            {
                foreach (var from in (ReadOnlySpan<IEnumerable<IEntity>>)[free.OrderBy(it => query.GetDistance(it, tile)), free.OrderByDescending(it => query.GetDistance(it, tile))])
                    if (FindLine(from) is { } line && !ways.Contains(line)) ways.Add(line);
                continue;
            }
            if (type == ActiveAbilityType.ExemplarOfTheMesharo)
            {
                // The enemy flies to a tile next to a friend, which may have come here by then.
                if (tile.TileNeighbours(state).FirstOrDefault(it => it.IsWalkable() && it.IsEmpty()) is { } landing) ways.Add((type, null, landing.Id, null));
                continue;
            }
            foreach (var isBeside in options.Range.OnlyAdjacent.IsTrue(enemy) && !options.IsTileTargeting ? (ReadOnlySpan<bool>)[true] : [true, false])
            {
                var from = free.Where(it => query.GetDistance(it, tile) <= 1 == isBeside && (!active.BeginsWithCharge || it == start) && FindTarget(it) != null).Take(PlacesCompared).MaxBy(GetHarm);
                if (from == null || FindTarget(from) is not { } target) continue;
                ways.Add((type, from.Id, target.Id, target == tile ? null : FindSpread()));
            }
            // If others take the tiles next to the unit, an ability may still spread to it from somebody else.
            var isBlow = ways.Count > before;
            if (options.IsSelfCasting || isBlow && (StaticBattleRules.ActiveAbility.IsRegularAttack(type) || ways.Count > before + 1 || active.BeginsWithCharge)) continue;
            foreach (var other in beside)
                if (free.Find(from => (!active.BeginsWithCharge || from == start) && !(isBlow && from.IsNeighbourOf(tile)) && query.GetInvalidTargetReason(enemy, from, options.IsTileTargeting ? other.GetMainTile(state) : other, type).IsValid()) is { } from)
                    ways.Add((type, from.Id, options.IsTileTargeting ? other.GetMainTileId(state) : other.Id, FindSpread()));

            // The target of such an ability may be another unit in front of this one, or an empty tile.
            (ActiveAbilityType, EntityId?, EntityId, EntityId?)? FindLine(IEnumerable<IEntity> places)
            {
                foreach (var from in places)
                    foreach (var beside in from.TileNeighbours(state))
                        if ((options.IsTileTargeting ? beside : beside == tile ? struck : beside.GetUnit(state)) is { } aim && active.GetPossibleAdditionalTargetTilesForDangerZone(enemy, from, [beside])?.Contains(tile) == true
                            && query.GetInvalidTargetReason(enemy, from, aim, type).IsValid()) return (type, from.Id, aim.Id, null);
                return null;
            }

            EntityId? FindSpread() => options.IsTileTargeting && state.GetAllTiles().Any(it => query.GetInvalidTargetReason(enemy, it, tile, type).IsValid()) ? tile.Id : null;
            IEntity? FindTarget(IEntity from) => targets.Find(it => query.GetInvalidTargetReason(enemy, from, it, type).IsValid());
        }
        return ways;

        // Elevation, cover and adjacent friends change the damage of the attack.
        int GetHarm(IEntity from)
        {
            if (harm.TryGetValue(from, out var most)) return most;
            var content = from.GetComponent<TileContentComponent>();
            var there = content.ContentId;
            if (from != start) content.ContentId = EntityId.NO_ENTITY;
            harm.Add(from, most = query.GetNormalAttackPrediction(enemy, struck, new UnitPosition(from)).TotalDamage.Max);
            content.ContentId = there;
            return most;
        }
    }

    /// <summary>The damage from fire, vines and bleeding at the start of the unit's next turn. It may exceed the unit's health.</summary>
    private static int FindLater(KalnRunner trial, IEntity unit)
    {
        var state = trial.Match.GetState();
        if (unit.IsDead(state)) return 0;
        var isBleeding = unit.HasEffect(state, EffectType.Bleeding, onlyActive: true);
        if (!isBleeding && !unit.GetTiles(state).Exists(tile => tile.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Count > 0)) return 0;
        var health = unit.GetComponent<HealthComponent>();
        var (before, shield) = (health.RemainingValue += Plenty, unit.GetStat(StatType.Shield, StatPart.Current));
        LetGoOut(trial, unit);
        state.GetMatchTurn().TempPlayerId = unit.GetCurrentOwnerEntityId();
        BeginTurn(trial, EventTriggerType.TurnStart_EnvironmentEffects);
        if (isBleeding) BeginTurn(trial, EventTriggerType.TurnStart_Actions);
        return Math.Max(0, before - health.RemainingValue) + Math.Max(0, shield - unit.GetStat(StatType.Shield, StatPart.Current));
    }

    /// <summary>Removes the effects on the unit's tiles that end before its next turn.</summary>
    private static void LetGoOut(KalnRunner trial, IEntity unit)
    {
        var state = trial.Match.GetState();
        foreach (var id in unit.GetTiles(state).SelectMany(tile => tile.GetComponent<EffectsOwnedComponent>().ActiveEffectIds).ToList())
            if (state.Get(id) is { } effect && AI.Threats.EndsBefore(state, trial.InternalBattleQuery, effect.GetComponent<EffectComponent>(), unit)) trial.OperationProcessor.RemoveEffect(effect);
    }

    private static void BeginTurn(KalnRunner trial, EventTriggerType step) => ((InputMessageProcessor)trial.InputProcessor).RunPhase(
        PhaseType.ActiveAbility, () => trial.OperationProcessor.EvaluateAbilities(step, new AbilityEntities(actor: trial.Match.GetState().GetMatchEntity())), isInternalPhase: true);

    /// <summary>The damage from effects on the tile if the unit started its turn there.</summary>
    public int PredictGround(IEntity unit, IEntity tile)
    {
        try
        {
            if (StandOn(unit, tile, highest: true) is not var (trial, state, standing, _)) return 0;
            LetGoOut(trial, standing);
            BeginTurn(trial, EventTriggerType.TurnStart_EnvironmentEffects);
            return Math.Max(0, Measure(unit, state).Most);
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return 0;
        }
    }

    /// <summary>Sets up the second battle with the unit on the tile; null when the unit cannot stand there.</summary>
    private (KalnRunner Trial, IMatchState State, IEntity Unit, IEntity Tile)? StandOn(IEntity unit, IEntity tile, bool highest)
    {
        _random.Begin(0, highest);
        var trial = (_trial ??= new(runner, _random, _decisions)).Stand();
        var state = trial.Match.GetState();
        var (standing, place) = (state.Get(unit.Id)!, state.Get(tile.Id)!);
        return Put(trial, standing, place) ? (trial, state, standing, place) : null;
    }

    /// <summary>Predicts the highest damage from exploding enemies if all of them came next to the unit.</summary>
    /// <returns>The first of these enemies, their number, the damage, and the later damage of their effects at the start of the unit's next turn. Null when no
    /// enemy explodes, or when the unit cannot stand on the tile.</returns>
    public (IEntity First, int Count, int Most, int Later)? PredictBurstsOf(IEntity unit, IEntity tile, IReadOnlyList<IEntity> enemies)
    {
        List<IEntity> bursting = [.. enemies.Where(it => it.IsUnit() && !StaticBattleRules.ActiveAbility.IsRegularAttackThatNeedAttackStat(it.GetNormalAttackType()))];
        if (bursting.Count == 0) return null;
        try
        {
            if (StandOn(unit, tile, highest: true) is not var (trial, state, struck, place)) return null;
            // One explosion may set off the next, so all of them have to be in place first.
            var around = place.TileNeighbours(state);
            foreach (var it in bursting)
                if (state.Get(it.Id) is { } coming && !around.Any(beside => beside.GetUnit(state) == coming) && around.FirstOrDefault(beside => beside.IsWalkable() && beside.IsEmpty()) is { } free) Put(trial, coming, free);
            foreach (var it in bursting)
                if (state.Get(it.Id) is { } alive && !alive.IsDead(state) && !struck.IsDead(state)) Use(trial, alive, struck, alive.GetNormalAttackType());
            return Measure(unit, state).Most is > 0 and var most ? (bursting[0], bursting.Count, most, FindLater(trial, struck)) : null;
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return null;
        }
    }

    /// <returns>Whether the unit can stand on the tile.</returns>
    private static bool Put(KalnRunner trial, IEntity unit, IEntity place)
    {
        var state = trial.Match.GetState();
        if (unit.GetMainTileId(state) == place.Id) return true;
        if (!place.IsEmpty())
        {
            if (place.GetUnit(state) is not { } there || !there.IsSteppable()) return false;
            trial.OperationProcessor.RemoveUnitFromTiles(there, removeTileFromUnit: true);
        }
        trial.OperationProcessor.SetUnitPosition(unit, [place], resetPreviousTile: true);
        trial.OperationProcessor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.UnitPositionChanged));
        trial.InvalidateCaches();
        return true;
    }

    /// <summary>Predicts the damage that the unit would take on its way to the tile, for example from enemies that attack whoever moves away from them, or that watch a tile.</summary>
    /// <returns>Null when the way is safe. The striker is known only if it is next to the unit.</returns>
    public (UnitForecast Loss, IEntity? Striker)? PredictWay(IEntity unit, IEntity tile)
    {
        try
        {
            if (Join(Go(highest: false), Go(highest: true)) is not { IsHurt: true } loss) return null;
            return (loss, runner.InternalBattleQuery.GetAdjacentEnemies(unit.GetMainTile(_battle)!, unit).FirstOrDefault(it => it.HasTriggeredAbility(TriggeredAbilityType.HatefulAssault_ExtraAttack)));
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return null;
        }

        UnitForecast Go(bool highest)
        {
            _random.Begin(0, highest);
            var trial = StandAt(unit, null);
            var state = trial.Match.GetState();
            // The move runs as an internal phase, because the turn may end after it, and the events of a turn's end do not belong to the way.
            ((InputMessageProcessor)trial.InputProcessor).RunPhase(
                PhaseType.MoveUnit, () => trial.OperationProcessor.MoveUnit(state.Get(unit.Id)!, new UnitPosition(state.Get(tile.Id)!), null, new()), isInternalPhase: true);
            return Measure(unit, state);
        }
    }

    /// <summary>Predicts the damage of the shots that enemies are aiming at the unit.</summary>
    /// <param name="tile">The tile to which the unit would move first, which weakens the shots; null when it stays.</param>
    /// <param name="only">Counts only the shot of this enemy; null counts all of them.</param>
    /// <returns>Null when no enemy aims at the unit.</returns>
    public UnitForecast? PredictShots(IEntity unit, IEntity? tile = null, IEntity? only = null) =>
        PredictShots(unit, [.. AI.Threats.GetMarksmen(_battle, unit).Where(it => it.IsEnemy(unit, _battle) && (only == null || it == only))], (trial, target) =>
        {
            if (tile != null && tile.Id != target.GetMainTileId(trial.Match.GetState()))
                ((InputMessageProcessor)trial.InputProcessor).RunPhase(
                    PhaseType.MoveUnit, () => trial.OperationProcessor.MoveUnit(target, new UnitPosition(trial.Match.GetState().Get(tile.Id)), null, new()), isInternalPhase: true);
            // The shots come after the unit's turn, and depend on the distance that the unit has moved in it.
            target.GetComponent<UnitComponent>().ResetTilesMovedThisTurn();
        });

    /// <summary>Predicts the damage of the blows that enemies have announced, if the unit stood on the tile when their turn begins. Shots that follow the unit are left out.</summary>
    /// <param name="plan">The messages that are carried out first.</param>
    public List<(IEntity Enemy, ActiveAbilityType Ability, int Most)> PredictAnnounced(IEntity unit, IEntity tile, IReadOnlyList<IInputMessage> plan)
    {
        if (!_battle.GetPool(EntityPool.PlayingEffects).Any(effect => _battle.Get(effect.GetComponent<EffectComponent>().SourceUnitId) is { } source && source.IsActor() && source.IsEnemy(unit, _battle))) return [];
        try
        {
            var (blows, isKilled) = Wait(isEndless: false);
            return isKilled && Wait(isEndless: true).Blows is var all && all.TrueForAll(blow => blow.Most < Plenty / 100) ? all : blows;
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return [];
        }

        (List<(IEntity Enemy, ActiveAbilityType Ability, int Most)> Blows, bool IsKilled) Wait(bool isEndless)
        {
            _random.Begin(0, highest: true, onlyCertain: true, isBlowPlain: true);
            var trial = (_trial ??= new(runner, _random, _decisions)).Stand();
            var (state, player) = (trial.Match.GetState(), unit.GetCurrentOwnerEntityId());
            var standing = state.Get(unit.Id)!;
            if (isEndless) standing.GetComponent<HealthComponent>().RemainingValue += Plenty;
            LossListener losses = new(standing, state);
            trial.Subscribe(losses);
            try
            {
                // The last action of the player's units ends his turn by itself.
                foreach (var message in plan) trial.Apply(message);
                if (state.GetCurrentPlayerEntityId() == player)
                {
                    if (standing.IsDead(state) || !Put(trial, standing, state.Get(tile.Id)!)) return ([], false);
                    trial.Apply(new EndTurnMessage());
                }
                if (state.GetMatchTurn().CurrentTurnStage != TurnStage.Start) trial.Apply(new StartTurnMessage());
            }
            finally
            {
                trial.Unsubscribe(losses);
            }
            return ([.. losses.Blows.Select(blow => (Enemy: _battle.Get(blow.Key.Striker)!, blow.Key.Ability, blow.Value)).Where(blow => blow.Enemy?.IsEnemy(unit, _battle) == true)], standing.IsDead(state));
        }
    }

    /// <summary>Predicts the damage if these enemies aimed at the unit, and it then stayed on the tile.</summary>
    public UnitForecast? PredictShotsOf(IReadOnlyList<IEntity> marksmen, IEntity unit, IEntity tile) => PredictShots(unit, marksmen, (trial, target) =>
    {
        var state = trial.Match.GetState();
        Put(trial, target, state.Get(tile.Id)!);
        var steps = target.GetComponent<UnitComponent>();
        steps.TilesMovedThisTurn = steps.TilesMovedLastTurn = 0;
        foreach (var marksman in marksmen) Use(trial, state.Get(marksman.Id)!, target, ActiveAbilityType.HeavyRailRifle);
    });

    private UnitForecast? PredictShots(IEntity unit, IReadOnlyList<IEntity> marksmen, Action<KalnRunner, IEntity> prepare)
    {
        if (marksmen.Count == 0) return null;
        try
        {
            return Join(Lose(highest: false), Lose(highest: true)) is { IsHurt: true } loss ? loss : null;
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return null;
        }

        UnitForecast Lose(bool highest)
        {
            _random.Begin(0, highest, isBlowPlain: true);
            var trial = StandAt(unit, null);
            var state = trial.Match.GetState();
            prepare(trial, state.Get(unit.Id)!);
            foreach (var marksman in marksmen)
                ((InputMessageProcessor)trial.InputProcessor).RunPhase(PhaseType.ActiveAbility, () => Shoot(trial, state.Get(marksman.Id)!, state.Get(unit.Id)!), isInternalPhase: true);
            return Measure(unit, state);
        }

        static void Shoot(KalnRunner trial, IEntity marksman, IEntity target) =>
            trial.OperationProcessor.TriggerAbility(marksman, TriggeredAbilityType.HeavyRailRifle_Attack, marksman, marksman, target, null, default, ignoreUnitHavingAbility: false);
    }

    /// <summary>Discards the second battle after an error, because its state is unreliable.</summary>
    private void GiveUpTrial(Exception failure)
    {
        TrialBattle.Report(failure, runner);
        _trial = null;
    }

    /// <summary>Predicts the damage if all exploding enemies next to the tile exploded as soon as the unit stands there.</summary>
    /// <param name="target">The target that the unit would attack from there; null when it only moves.</param>
    /// <returns>Null when no enemy would explode.</returns>
    public (IEntity First, int Count, UnitForecast Loss)? PredictBursts(IEntity unit, IEntity tile, IEntity? target = null, ActiveAbilityType? ability = null)
    {
        List<IEntity> bursting = [.. tile.TileNeighbours(_battle).Select(it => it.GetUnit(_battle)).OfType<IEntity>().Distinct()
            .Where(it => it.IsEnemy(unit, _battle) && !StaticBattleRules.ActiveAbility.IsRegularAttackThatNeedAttackStat(it.GetNormalAttackType()))];
        if (bursting.Count == 0) return null;
        try
        {
            var maySpare = false;
            if (target != null && ability is { } blow)
            {
                var (surely, perhaps) = (FindDestroyed(target, blow, highest: false), FindDestroyed(target, blow, highest: true));
                bursting.RemoveAll(surely.Contains);
                maySpare = bursting.TrueForAll(perhaps.Contains);
            }
            if (bursting.Count == 0) return null;
            var loss = Join(Lose(highest: false), Lose(highest: true));
            if (maySpare) loss = Join(loss, loss with { Least = 0, Most = 0, OfHealth = default, OfShield = default });
            return loss.IsHurt ? (bursting[0], bursting.Count, loss) : null;
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            GiveUpTrial(e);
            return null;
        }

        // The enemies that the unit's own attack destroys without an explosion.
        List<IEntity> FindDestroyed(IEntity target, ActiveAbilityType blow, bool highest)
        {
            _random.Begin(0, highest);
            var trial = StandAt(unit, tile);
            var state = trial.Match.GetState();
            var before = GetLeft(state.Get(unit.Id), state);
            Use(trial, state.Get(unit.Id)!, state.Get(target.Id)!, blow);
            return GetLeft(state.Get(unit.Id), state) < before ? [] : bursting.FindAll(it => state.Get(it.Id) is not { } alive || alive.IsDead(state));
        }

        UnitForecast Lose(bool highest)
        {
            _random.Begin(0, highest);
            var trial = StandAt(unit, tile);
            var state = trial.Match.GetState();
            foreach (var it in bursting)
                // One explosion may set off the next.
                if (state.Get(it.Id) is { } alive && !alive.IsDead(state) && state.Get(unit.Id) is { } there && !there.IsDead(state)) Use(trial, alive, there, it.GetNormalAttackType());
            return Measure(unit, state);
        }
    }

    private static bool IsWonBy(IEntity caster, IMatchState state) => state.IsMatchFinished() && state.GetMatch().WinnerId == caster.GetCurrentOwnerEntityId();

    /// <param name="state">The state of the second battle after the ability.</param>
    private void Compare(IMatchState state, IEntity caster, IEntity target, bool isFirst)
    {
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
        {
            var after = state.Get(unit.Id);
            var isChanged = after != null && (unit.Id != caster.Id || unit.Id == target.Id) && _effectsBefore.GetValueOrDefault(unit.Id) is var before && CountEffects(after, state) is var now
                // For friends, only new friendly effects and removed hostile ones count as a change. Losing a friendly effect does not, because many of them end by themselves.
                && (unit.IsEnemy(caster, _battle) ? now != before : now.Own > before.Own || now.Hostile < before.Hostile);
            var outcome = Measure(unit, state) with { IsChanged = isChanged };
            // A mine has no health, but its destruction counts as a loss for its owner.
            if (unit.IsSteppable() && !_steppedOn.Contains(unit.Id) && IsGone(unit, state)) outcome = outcome with { Least = 1, Most = 1 };
            _outcomes[unit.Id] = isFirst ? outcome : Join(_outcomes[unit.Id], outcome);
        }
    }

    /// <param name="state">The state of the second battle after the ability.</param>
    private static UnitForecast Measure(IEntity unit, IMatchState state)
    {
        var (health, shield) = (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Shield, StatPart.Current));
        var hasRisen = !IsGone(unit, state) && state.Get(unit.Id)!.GetComponent<HealthComponent>().HasDiedOnce;
        var (ofHealth, ofShield) = state.Get(unit.Id) is { } after && !after.IsDead(state) && !hasRisen
            ? (health - after.GetStat(StatType.Health, StatPart.Current), shield - after.GetStat(StatType.Shield, StatPart.Current)) : (health, shield);
        // A shield that the unit gains after the hit does not restore lost health.
        var lost = ofHealth + (ofHealth > 0 ? Math.Max(0, ofShield) : ofShield);
        (ofHealth, ofShield) = (Math.Max(0, ofHealth), Math.Max(0, ofShield));
        var isOverkill = state.Get(unit.Id)?.HasFlag(UnitFlag.Overkilled) == true;
        return new(unit.Id, health, shield, lost, lost, false)
        {
            OfHealth = (ofHealth, ofHealth), OfShield = (ofShield, ofShield), LeastUnlessBlocked = ofHealth, LeastOfShieldUnlessBlocked = ofShield, IsOverkill = isOverkill,
            MayRise = hasRisen, GetsAbilityBack = unit.UsedUpActiveAbility() && state.Get(unit.Id) is { } later && !later.UsedUpActiveAbility(),
        };
    }

    private static UnitForecast Join(UnitForecast one, UnitForecast other) => one with
    {
        Least = Math.Min(one.Least, other.Least), Most = Math.Max(one.Most, other.Most), IsChanged = one.IsChanged || other.IsChanged,
        OfHealth = (Math.Min(one.OfHealth.Least, other.OfHealth.Least), Math.Max(one.OfHealth.Most, other.OfHealth.Most)),
        OfShield = (Math.Min(one.OfShield.Least, other.OfShield.Least), Math.Max(one.OfShield.Most, other.OfShield.Most)),
        LeastUnlessBlocked = Math.Min(one.LeastUnlessBlocked, other.LeastUnlessBlocked),
        LeastOfShieldUnlessBlocked = Math.Min(one.LeastOfShieldUnlessBlocked, other.LeastOfShieldUnlessBlocked), IsOverkill = one.IsOverkill && other.IsOverkill, MayRise = one.MayRise || other.MayRise, GetsAbilityBack = one.GetsAbilityBack || other.GetsAbilityBack,
    };

    private void FindDangers(IMatchState state, IEntity caster)
    {
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
        {
            var (after, outcome) = (state.Get(unit.Id), _outcomes[unit.Id]);
            var isOwn = !unit.IsEnemy(caster, _battle);
            if (isOwn && outcome.Most > 0 && Measure(unit, state) is var worst && worst.Most > outcome.Most) outcome = Join(outcome, worst);
            var mayBurn = after != null && !after.IsDead(state) && !unit.HasTrait(UnitTrait.Immune) && after.IsOnTileWithEffect(EffectType.Fire, state)
                && !unit.IsOnTileWithEffect(EffectType.Fire, _battle);
            _outcomes[unit.Id] = outcome with { MayBurn = mayBurn };
        }
    }

    private void FindHarmOfFriends(IMatchState state, IEntity caster)
    {
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
            if (!unit.IsEnemy(caster, _battle) && Measure(unit, state) is { IsHurt: true } harm) _outcomes[unit.Id] = Join(_outcomes[unit.Id], harm);
    }

    /// <param name="isOnlyFire">Whether only fire counts. Players are warned even of unlikely fire.</param>
    private void FindGround(IMatchState state, bool isOnlyFire = false)
    {
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
            if (_battle.Get(effect.Id) == null && effect.TryGetComponent(out EffectComponent? component) && !StaticBattleRules.Effect.IsInvisible(component.EffectType)
                && (!isOnlyFire || component.EffectType == EffectType.Fire))
                foreach (var id in component.AppliedTargetIds)
                    if (_battle.Get(id)?.IsTile() == true) _ground.Add(id);
    }

    /// <summary>The first unit that the striker attacked. Further ones were hit because the attack spread.</summary>
    private static EntityId? FindStruck(IEntity? striker, IMatchState state)
    {
        if (striker == null || !striker.IsUnit() || state.Get(striker.Id) is not { } after) return null;
        var (before, attacked) = (striker.GetComponent<UnitComponent>().UnitsAttackedThisTurn.Count, after.GetComponent<UnitComponent>().UnitsAttackedThisTurn);
        return attacked.Count > before ? attacked[before] : null;
    }

    private static bool IsGone(IEntity unit, IMatchState state) => state.Get(unit.Id) is not { } after || after.IsDead(state);

    private static int GetLeft(IEntity? unit, IMatchState state) =>
        unit == null || unit.IsDead(state) ? 0 : unit.GetStat(StatType.Health, StatPart.Current) + unit.GetStat(StatType.Shield, StatPart.Current);

    /// <returns>The state of the second battle after the ability.</returns>
    private IMatchState Play(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        var trial = StandAt(caster, from);
        var state = trial.Match.GetState();
        _effectsBefore.Clear();
        _steppedOn.Clear();
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
        {
            if (state.Get(unit.Id) is { } there) _effectsBefore[unit.Id] = CountEffects(there, state);
            if (unit.IsSteppable() && IsGone(unit, state)) _steppedOn.Add(unit.Id);
        }
        Use(trial, state.Get(caster.Id)!, state.Get(target.Id)!, ability);
        return state;
    }

    /// <summary>Sets up the second battle with the unit moved to the tile.</summary>
    private KalnRunner StandAt(IEntity unit, IEntity? tile)
    {
        var trial = (_trial ??= new(runner, _random, _decisions)).Stand();
        // The flag then shows which units have died and revived in this trial.
        foreach (var other in trial.Match.GetState().GetPool(EntityPool.AliveUnits)) other.GetComponent<HealthComponent>().HasDiedOnce = false;
        if (tile == null || tile.Id == unit.GetMainTile(_battle)?.Id) return trial;
        var at = tile.GetPosition(_battle);
        trial.Apply(new MoveUnitMessage(unit.Id, [new(at.Column, at.Row)], skipFlags: false));
        return trial;
    }

    /// <summary>Uses the ability in an internal phase, so that the turn does not end after it.</summary>
    /// <param name="isAllowed">Whether an invalid target is allowed.</param>
    private static void Use(KalnRunner trial, IEntity caster, IEntity target, ActiveAbilityType ability, bool isAllowed = false) => ((InputMessageProcessor)trial.InputProcessor).RunPhase(
        PhaseType.ActiveAbility, () => trial.OperationProcessor.ActiveAbility(caster, target, ability, new() { InvalidTargetPolicy = isAllowed ? InvalidTargetPolicy.Allow : null }), isInternalPhase: true);

    /// <returns>The number of effects from enemies (Hostile), and of all others (Own).</returns>
    private static (int Own, int Hostile) CountEffects(IEntity unit, IMatchState state)
    {
        var (own, hostile) = (0, 0);
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
        {
            if (!effect.TryGetComponent(out EffectComponent? component) || !component.AppliedTargetIds.Contains(unit.Id) || StaticBattleRules.Effect.IsInvisible(component.EffectType)) continue;
            if (state.Get(component.SourceUnitId) is { } source && source.IsActor() && source.IsEnemy(unit, state)) hostile++;
            else own++;
        }
        return (own, hostile);
    }

    /// <summary>Adds up what a unit loses to each striker when the next turn begins.</summary>
    private sealed class LossListener(IEntity unit, IMatchState state) : IStreamListener
    {
        public readonly OrderedDictionary<(EntityId Striker, ActiveAbilityType Ability), int> Blows = [];
        private int _turns, _left;

        public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
        public void FinishGroup() { }

        public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
        {
            if (actionType == StepType.PrepareTurn) _turns++;
            if (_turns != 1) return;
            var before = _left;
            _left = GetLeft(unit, state);
            if (entityId != unit.Id || actionType != StepType.UnitDamaged || before <= _left || tags.GetValueOrDefault(TagKey.Passive_Ability_Type) == (int)TriggeredAbilityType.HeavyRailRifle_Attack
                || state.Get((EntityId)tags.GetValueOrDefault(TagKey.Attacker_Id)) is not { } striker || !striker.IsActor()) return;
            var blow = (striker.Id, Ability: (ActiveAbilityType)tags.GetValueOrDefault(TagKey.Active_Ability_Type, (int)striker.GetNormalAttackType()));
            if (blow.Ability != ActiveAbilityType.HeavyRailRifle) Blows[blow] = Blows.GetValueOrDefault(blow) + before - _left;
        }
    }

    /// <summary>Counts the actions that units take by themselves during an ability.</summary>
    private sealed class Decisions : IAiInputMessageListener
    {
        public int Count;

        public void Listen(IInputMessage message) => Count++;
    }

    internal sealed class ExpectedOutcome : IPseudoRNG
    {
        private MersenneTwister? _picks;
        private readonly Dictionary<long, int> _choices = [];
        private bool _highest, _whateverCan, _picksAny, _onlyCertain, _triesChoices, _isBlowPlain, _mayBlock, _isCritical;
        private int _weakBlows;
        private Func<IEntity, int>? _prefers;
        private bool _drawsAll;

        /// <summary>A hash of all random choices in this trial. It starts with another value in trials with unlikely outcomes, so that these trials go through all choices, too.</summary>
        private long _way;

        private const int Parts = 100;

        public int Seed { get; private set; }

        /// <summary>The number of random amounts in this trial.</summary>
        public int Draws { get; private set; }

        /// <summary>Whether one of several elements was picked in this trial.</summary>
        public bool HasChosen { get; private set; }

        /// <summary>Whether a chance in this trial was taken as a success because it was likely, though not certain.</summary>
        public bool HasTrusted { get; private set; }

        /// <summary>Whether a hit could have been blocked in this trial.</summary>
        public bool MightBlock { get; private set; }

        /// <summary>Whether a hit in this trial could have been critical or not.</summary>
        public bool MightBeCritical { get; private set; }

        /// <summary>Whether another seed could have changed this trial.</summary>
        public bool HangsOnSeed { get; private set; }

        /// <summary>Whether any chance in this trial was neither 0 nor certain.</summary>
        public bool MightGoOtherwise { get; private set; }

        /// <param name="whateverCan">Whether every chance above 0 succeeds, even an unlikely one.</param>
        /// <param name="picksAny">Whether elements are picked at random, and uncertain chances succeed at random. Otherwise the first or last element is picked, and likely chances succeed.</param>
        /// <param name="onlyCertain">Whether only certain chances succeed.</param>
        /// <param name="triesChoices">Whether the choice goes to the element that was picked least often after the same earlier choices.</param>
        /// <param name="isBlowPlain">Whether hits are critical or blocked only when that is certain.</param>
        /// <param name="mayBlock">Whether every possible block happens. Hits are critical only when that is certain.</param>
        /// <param name="weakBlows">The number of first amounts that are the lowest possible, even if the others are the highest.</param>
        /// <param name="isCritical">Whether every possible critical hit happens.</param>
        /// <param name="drawsAll">Whether everything is random, as in a real battle.</param>
        /// <param name="prefers">Picks the element with the highest value instead of a random one.</param>
        public void Begin(
            int seed, bool highest, bool whateverCan = false, bool picksAny = false, bool onlyCertain = false, bool triesChoices = false, bool isBlowPlain = false, bool mayBlock = false,
            int weakBlows = 0, bool isCritical = false, Func<IEntity, int>? prefers = null, bool drawsAll = false)
        {
            (_prefers, _drawsAll) = (prefers, drawsAll);
            (Seed, _picks, _highest, _whateverCan, _picksAny, _onlyCertain) = (seed, null, highest, whateverCan, picksAny, onlyCertain);
            (_triesChoices, _isBlowPlain, _mayBlock, _weakBlows, _isCritical, _way, Draws) = (triesChoices, isBlowPlain, mayBlock, weakBlows, isCritical, whateverCan ? 1 : 0, 0);
            (HasChosen, HasTrusted, MightBlock, MightBeCritical, HangsOnSeed, MightGoOtherwise) = (false, false, false, false, false, false);
        }

        public void ForgetChoices() => _choices.Clear();

        /// <summary>Whether the choices of this trial are new. They are remembered from now on.</summary>
        public bool IsNewChoice() => _choices.TryAdd(~_way, 0);

        private int Choose(int n)
        {
            var picked = _choices.GetValueOrDefault(_way);
            _choices[_way] = picked + 1;
            // Late choices are seldom reached twice in the same way, so they must not always start with the first element.
            var choice = (int)((picked + (_way >> 32)) % n);
            _way = unchecked(_way * 6364136223846793005 + choice + 1442695040888963407) & long.MaxValue;
            return choice;
        }

        public int Next(int n)
        {
            HasChosen |= n > 1;
            if (n <= 1) return 0;
            return _triesChoices ? Choose(n) : Pick(n - 1);
        }

        public int NextIndex(List<IEntity> pool)
        {
            if (_prefers == null) return Next(0, pool.Count);
            var (best, index) = (int.MinValue, 0);
            for (var i = 0; i < pool.Count; i++)
                if (_prefers(pool[i]) is var value && value > best) (best, index) = (value, i);
            return index;
        }

        public int Next(int min, int max)
        {
            if (_drawsAll) return min + Pick(Math.Max(0, max - 1 - min));
            var isPick = min == 0 && max > 1;
            HasChosen |= isPick;
            if (isPick && _triesChoices) return Choose(max);
            return isPick && _picksAny ? Pick(max - 1) : IsHighest() ? Math.Max(min, max - 1) : min;
        }

        public Fix64 Next(Fix64 min, Fix64 max) => _drawsAll ? min + (max - min) * Pick(Parts) / Parts : IsHighest() ? Fix64.Max(min, max) : Fix64.Min(min, max);
        public bool NextCritical(int probability)
        {
            MightBeCritical |= probability is > 0 and < 99;
            return _isCritical ? probability > 0 : _isBlowPlain || _mayBlock ? probability >= 99 : NextBool(probability);
        }

        public bool NextBlock(int probability)
        {
            MightBlock |= probability > 0;
            return _mayBlock ? probability > 0 : _isBlowPlain ? probability >= 99 : NextBool(probability);
        }

        private int Pick(int most)
        {
            HangsOnSeed = true;
            return (_picks ??= new(Seed)).Next(most);
        }

        private bool IsHighest() => ++Draws > _weakBlows && _highest;
        public bool NextBool(Fix64 probability) => _drawsAll ? probability * Parts > Pick(Parts - 1) : probability >= 1 || probability > 0 && Doubt(isLikely: probability * 2 > 1);
        public bool NextBool(int probability) => _drawsAll ? probability > Pick(98) : probability >= 99 || probability > 0 && Doubt(isLikely: probability > 50);

        private bool Doubt(bool isLikely)
        {
            MightGoOtherwise = true;
            return _whateverCan || !_onlyCertain && (_picksAny ? Pick(1) > 0 : Trust(isLikely));
        }

        private bool Trust(bool isLikely)
        {
            HasTrusted |= isLikely;
            return isLikely;
        }

        public T NextElement<T>(IList<T> list) => list[Next(list.Count)];
        public void AddListener(IRngEventListener? listener) { }
    }
}
