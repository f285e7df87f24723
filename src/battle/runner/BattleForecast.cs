using KalnCore;

namespace KalnBattle;

/// <summary>What an ability would do to a unit.</summary>
/// <param name="Least">The least that the unit would lose of shield and health together; below 0 for what it would gain.</param>
/// <param name="IsChanged">Something would be upon the unit that is not now, or no longer.</param>
/// <param name="MayBurn">The ground below the unit may catch fire, which takes health later.</param>
public readonly record struct UnitForecast(EntityId Unit, int Health, int Shield, int Least, int Most, bool IsChanged, bool MayBurn = false)
{
    /// <summary>What the health alone would lose, and what the shield would take; never below 0.</summary>
    public (int Least, int Most) OfHealth { get; init; }
    public (int Least, int Most) OfShield { get; init; }

    /// <summary>The least that the health would lose if no blow were blocked.</summary>
    public int LeastUnlessBlocked { get; init; }

    /// <summary>The least that the shield would take if no blow were blocked.</summary>
    public int LeastOfShieldUnlessBlocked { get; init; }

    /// <summary>A critical hit would take more than the numbers say.</summary>
    public bool MightBeCritical { get; init; }

    /// <summary>Nothing would be left of the unit that could come back, or burst.</summary>
    public bool IsOverkill { get; init; }

    /// <summary>The unit may die, and stand up again at once. It has lost all that it had, whatever it gets then.</summary>
    public bool MayRise { get; init; }

    public bool WillFall => Least >= Health + Shield;
    public bool WillDie => WillFall && !MayRise;
    public bool IsHurt => Most > 0;
    public bool IsHelped => !IsHurt && (Least < 0 || IsChanged);

    /// <summary>Whether what the blow alone would do promises too little, or what can't come: somebody strikes as well or takes it upon himself, or the unit stands up again.</summary>
    public bool Corrects(in DamagePredictionResult blow)
    {
        var (least, most) = (blow.HealthDamage.Min + blow.ShieldDamage.Min, blow.HealthDamage.Max + blow.ShieldDamage.Max);
        return Least > least || Most > most || Most < Math.Min(most, Health + Shield) || LeastUnlessBlocked < Math.Min(Health, blow.HealthDamage.Min)
            || LeastOfShieldUnlessBlocked < Math.Min(Shield, blow.ShieldDamage.Min) || blow.WillBeKill && !WillDie || MayRise;
    }
}

/// <summary>
/// Tries abilities out in a second battle that stands exactly as the first one, so it knows all of them, with blasts, chains and counter-blows. Damage is the
/// smallest, then the largest; what may happen besides, such as a block, one more hit or a way back from death, widens what is told. Blows that turn out critical
/// are left out: they are told apart. Only one's own side is told the worst of them.
/// </summary>
public sealed class BattleForecast(KalnRunner runner)
{
    private const int Trials = 6, RoughTrials = 2, TrialsOfHarm = 12;

    /// <summary>Where luck chooses, its ways are tried until so many in a row have brought nothing new, or so many in all.</summary>
    private const int KnownChoices = 6, MostChoices = 40;

    private const int MostWeakBlows = 8;

    /// <summary>So often luck chooses anew for an enemy's ability. Who is told of each shell on one head would never stand anywhere.</summary>
    private const int StrikeChoices = 6;

    /// <summary>Of those from which an enemy could strike. On large boards there may be many, and they differ little.</summary>
    private const int PlacesCompared = 24;
    private const int TrialsOfDecisions = 24;

    /// <summary>More health than any blow takes.</summary>
    private const int Plenty = 1_000_000;

    private readonly ExpectedOutcome _random = new();
    private readonly Dictionary<EntityId, UnitForecast> _outcomes = [];
    private readonly HashSet<EntityId> _ground = [];
    private readonly IMatchState _battle = runner.Match.GetState();
    private readonly Decisions _decisions = new();
    private TrialBattle? _trial;

    /// <summary>Mines, crates and the like that are gone before he uses the ability: he has stepped on them.</summary>
    private readonly HashSet<EntityId> _steppedOn = [];

    /// <summary>Before he uses the ability: bushes on his way hide him without it, and what lasts until somebody else acts is over.</summary>
    private readonly Dictionary<EntityId, (int Own, int Hostile)> _effectsBefore = [];

    /// <inheritdoc cref="KalnRunner.Changes"/>
    public int Changes => runner.Changes;

    /// <summary>The tiles on which the last ability that was tried out would leave something, such as fire or the mark of a blow to come.</summary>
    public IReadOnlyCollection<EntityId> Ground => _ground;

    /// <summary>The tile to which the last ability that was tried out would carry the unit; none when it stays, or may end on several.</summary>
    public EntityId? Landing { get; private set; }

    /// <summary>Whatever luck brings, the last ability that was tried out would win the battle.</summary>
    public bool IsVictory { get; private set; }

    /// <summary>Whatever luck brings, the last ability that was tried out would lose the battle, as when the last hero of a line-up becomes a spirit.</summary>
    public bool IsDefeat { get; private set; }

    /// <summary>Whom the target of the last ability that was tried out would strike, if it lets somebody strike; none where it does not, or luck decides.</summary>
    public EntityId? Struck { get; private set; }

    /// <param name="from">Where the unit would go before; none when it stays.</param>
    /// <param name="isRough">Luck is tried less often, which is enough to compare.</param>
    /// <returns>All whom it would concern, in the order of their ids; empty when the ability cannot be tried.</returns>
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
                // All others would go the same way.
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
                // Whoever dies of hard blows alone may still act after weaker ones, or fall just so that something answers.
                else if (i == 1) liesBetween = hurt.Exists(it => Measure(it.Unit, state).Most < it.Lost || IsGone(it.Unit, state) && it.Lost < GetLeft(it.Unit, _battle));
            }
            IsDefeat = isDefeat;
            if (Landing == (from ?? caster.GetMainTile(_battle))?.Id) Landing = null;
            if (isTrusting)
            {
                // A skull must not rest on something that may fail to happen.
                _random.Begin(0, highest: false, onlyCertain: true);
                var state = Play(caster, from, target, ability);
                Compare(state, caster, target, isFirst: false);
                isVictory = isVictory && IsWonBy(caster, state);
            }
            if (mayBlock)
            {
                // Nor where a block could save somebody. It takes something off the least of all others, too.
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
            // A hard blow may leave nobody to choose from, and a weak one several.
            isChosen |= _random.HasChosen;
            FindDangers(worst, caster);
            FindGround(worst, isOnlyFire: true);
            if (isVictory)
            {
                // A block, or a blow that misses.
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
            // Where luck chooses who is struck, a friend may be spared in all of them. Where much falls on each, it falls on fewer.
            // What he might block would hide what luck does to him, too.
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
        return [.. _outcomes.Values.Where(unit => unit.Most != 0 || unit.Least != 0 || unit.IsChanged || unit.MayBurn).OrderBy(unit => unit.Unit)];
    }

    /// <summary>What the last ability that was tried out would do to somebody, also where that is nothing.</summary>
    /// <returns>None where it could not be tried.</returns>
    public UnitForecast? Find(IEntity unit) => _outcomes.TryGetValue(unit.Id, out var outcome) ? outcome : null;

    /// <summary>Whatever may happen does, but for the luck of single blows.</summary>
    /// <param name="draws">So many amounts are drawn where blows between the weakest and the hardest may bring something else; 0 where they do not.</param>
    private void TryLuck(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability, int draws)
    {
        _random.Begin(0, highest: true, whateverCan: true, isBlowPlain: true);
        Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
        // Whom weak blows leave alive, one more of them strikes, and what answers each blow answers that one too.
        _random.Begin(0, highest: false, whateverCan: true, isBlowPlain: true);
        Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
        // Whoever survives a weak blow strikes back, and that one may be hard.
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
    }

    /// <summary>Whom luck may choose is struck in some trials and spared in others.</summary>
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

    /// <summary>All that luck chooses may lie far from somebody, or as near as it can.</summary>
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

    /// <summary>Whoever acts by himself decides after each blow anew, and blows of all strengths lead to other decisions.</summary>
    private void TryDecisions(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        for (var i = 0; i < TrialsOfDecisions; i++)
        {
            _random.Begin(i, highest: false, isBlowPlain: true, drawsAll: true);
            Compare(Play(caster, from, target, ability), caster, target, isFirst: false);
        }
    }

    /// <summary>What would make the ability's last blow on the target harder or weaker.</summary>
    /// <param name="from">Where the unit would go before; none when it stays.</param>
    /// <param name="target">Also somebody beside a unit that strikes all around.</param>
    /// <returns>None where nothing counts but the ability's own damage.</returns>
    public List<DamageBonus>? FindModifiers(IEntity caster, IEntity? from, IEntity target, ActiveAbilityType ability)
    {
        try
        {
            _random.Begin(0, highest: false);
            var trial = StandAt(caster, from);
            var state = trial.Match.GetState();
            var struck = state.Get(target.Id)!;
            var unit = struck.GetComponent<UnitComponent>();
            // That of an earlier attack.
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

    /// <summary>In percent, with all that effects add at that place.</summary>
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

    /// <summary>Somebody who could strike an enemy now, and would not reach him any more because of what the ability leaves on the ground.</summary>
    /// <returns>None where nobody is held up.</returns>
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
    /// What would take the most of the unit if it stood there: the enemy's plain blow or an ability that is ready, hand to hand or from afar, each from the place that serves best.
    /// Critical hits are left out. It counts in full, also what the unit does not have any more.
    /// </summary>
    /// <param name="places">Where the enemy could go.</param>
    /// <returns>Later: how much more the worst of them would take with what it leaves, such as fire, when the unit's own turn begins. None where the unit cannot stand, and where nothing would harm it.</returns>
    public (ActiveAbilityType Ability, int Most, int Later)? PredictStrike(IEntity unit, IEntity tile, IEntity enemy, IReadOnlyList<IEntity> places)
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

        (ActiveAbilityType Ability, int Most, int Later) FindHardest(bool mayOthersFall)
        {
            if (StandOn(unit, tile, highest: true) is not var (trial, state, struck, place)) return default;
            var (hardest, blow, whole) = (default(ActiveAbilityType), 0, 0);
            foreach (var (ability, from, target, spreadsTo) in FindWays(trial, state.Get(enemy.Id)!, struck, place, [.. places.Select(it => state.Get(it.Id)!)], mayOthersFall))
            {
                var most = Strike(ability, from, target);
                if (most.Blow == 0 && spreadsTo is { } next) most = Harder(most, Strike(ability, from, next));
                // Some only prepare the ground or the unit for the next one who does the same.
                if (most.Blow == 0 && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability) && HasAnother(ability)) most = Harder(most, Strike(ability, from, target, isPrepared: true));
                blow = Math.Max(blow, most.Blow);
                if (most.Whole > whole) (hardest, whole) = (ability, most.Whole);
            }
            return (hardest, blow, whole - blow);
        }

        static (int Blow, int Whole) Harder((int Blow, int Whole) one, (int Blow, int Whole) other) => (Math.Max(one.Blow, other.Blow), Math.Max(one.Whole, other.Whole));

        bool HasAnother(ActiveAbilityType ability) => _battle.GetPool(EntityPool.AliveUnits).Any(
            other => other.Id != enemy.Id && other.GetCurrentOwnerEntityId() == enemy.GetCurrentOwnerEntityId() && other.GetComponent<ActiveAbilityComponent>().GetOrNull(ability)?.CanCurrentlyBeUsed == true);

        // Whole: with what it leaves.
        (int Blow, int Whole) Strike(ActiveAbilityType ability, EntityId? from, EntityId target, bool isPrepared = false)
        {
            var (most, isKilled) = TryWithAndWithoutLuck(isEndless: false);
            // Shares of such a health would be beyond measure.
            return isKilled && TryWithAndWithoutLuck(isEndless: true).Lost is { Blow: < Plenty / 100 } all ? Harder(most, all) : most;

            ((int Blow, int Whole) Lost, bool IsKilled) TryWithAndWithoutLuck(bool isEndless)
            {
                var hardest = Try(isEndless, whateverCan: true);
                var isChosen = _random.HasChosen && (hardest.Lost.Blow == 0 || ability != runner.Configuration!.DefaultActiveAbility);
                // Whatever can happen includes that somebody evades the blow, or takes it for him.
                if (_random.MightGoOtherwise) TakeHarder(Try(isEndless, whateverCan: false));
                if (!isChosen) return hardest;
                // Shells scatter, and some fall on him.
                _random.ForgetChoices();
                for (var i = 0; i < StrikeChoices; i++) TakeHarder(Try(isEndless, whateverCan: true, triesChoices: true));
                return hardest;

                void TakeHarder(((int Blow, int Whole) Lost, bool IsKilled) other) => hardest = (Harder(hardest.Lost, other.Lost), hardest.IsKilled || other.IsKilled);
            }

            ((int Blow, int Whole) Lost, bool IsKilled) Try(bool isEndless, bool whateverCan, bool triesChoices = false)
            {
                if (StandOn(unit, tile, highest: true) is not var (trial, state, struck, _)) return default;
                var striker = state.Get(enemy.Id)!;
                var health = struck.GetComponent<HealthComponent>();
                var (whole, shieldBefore) = (health.RemainingValue, struck.GetStat(StatType.Shield, StatPart.Current));
                // Others may have hurt the unit before, and that makes some strike harder.
                var before = health.RemainingValue = isEndless ? whole + Plenty : Math.Clamp(health.CurrentMaximumValue - 1, 1, whole);
                health.HasDiedOnce = false;
                _random.Begin(0, highest: true, whateverCan, onlyCertain: !whateverCan, triesChoices: triesChoices, isBlowPlain: true);
                if (from is { } at)
                {
                    // Whoever is in the way goes first, or falls.
                    if (state.Get(at).GetUnit(state) is { } other && other.Id != enemy.Id) trial.OperationProcessor.RemoveUnitFromTiles(other, removeTileFromUnit: true);
                    if (!Come(trial, striker, state.Get(at)!, struck)) return default;
                }
                // The computer chooses whom he strikes after an ability that he does not use on him.
                if (striker.TryGetComponent(out AttackComponent? attack) && _battle.Get(target) is { } aim && (aim.IsTile() ? ability == ActiveAbilityType.ExemplarOfTheMesharo : !aim.IsEnemy(enemy, _battle)))
                    attack.OnlyTargets = [unit.Id];
                if (isPrepared) Use(trial, striker, state.Get(target)!, ability);
                // The friend that it needs will stand there by then.
                if (!struck.IsDead(state) && !striker.IsDead(state)) Use(trial, striker, state.Get(target)!, ability, isAllowed: ability == ActiveAbilityType.ExemplarOfTheMesharo);
                // He strikes once more if he dies of it.
                if (striker.HasTriggeredAbility(TriggeredAbilityType.FinalJustice) && !struck.IsDead(state) && !striker.IsDead(state)) Use(trial, striker, struck, striker.GetNormalAttackType());
                // Some come back from death, with more than they had.
                var blow = (health.HasDiedOnce ? whole : Math.Max(0, before - health.RemainingValue)) + Math.Max(0, shieldBefore - struck.GetStat(StatType.Shield, StatPart.Current));
                // Where it burns already a blow that does nothing has left nothing either.
                var later = FindLater(trial, struck);
                return ((blow, blow == 0 && later <= laterAnyway ? 0 : blow + later), health.HasDiedOnce);
            }
        }
    }

    /// <summary>Some strike harder out of a run, so he comes by the longest way.</summary>
    /// <returns>Whether he can stand there.</returns>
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

    /// <summary>Whether luck or somebody's help could take more of the unit than was told of these.</summary>
    public bool MayAddUp(IEntity unit, IReadOnlyList<ForeseenStrike> strikes)
    {
        return strikes.Any(it => it.Enemy.IsUnit() && it.Enemy.GetStat(StatType.CriticalChance, StatPart.Current) > 0) || _battle.GetPool(EntityPool.AliveUnits).Any(it => it.IsEnemy(unit, _battle) && HelpsOthers(it));

        bool HelpsOthers(IEntity enemy) => enemy.GetComponent<ActiveAbilityComponent>().Abilities.Any(
            it => !StaticBattleRules.ActiveAbility.IsRegularAttack(it.AbilityName) && !runner.InternalBattleQuery.GetAbilityTargetingOptions(it.AbilityName).IsEnemyTargeting);
    }

    /// <summary>For each ability the best place beside the unit and the best one farther away. Weapons differ there.</summary>
    /// <param name="mayOthersFall">Those who stand in the enemy's way to the unit may have fallen before.</param>
    /// <returns>SpreadsTo: where the unit stands, if the ability can only be used beside it and may go on from there.</returns>
    private static List<(ActiveAbilityType Ability, EntityId? From, EntityId Target, EntityId? SpreadsTo)> FindWays(KalnRunner trial, IEntity enemy, IEntity struck, IEntity tile, IReadOnlyList<IEntity> places, bool mayOthersFall)
    {
        var (state, query) = (trial.Match.GetState(), trial.InternalBattleQuery);
        // Whoever can shoot in riding off has his weapon besides.
        var (start, normal) = (enemy.GetMainTile(state), enemy.GetNormalAttackType());
        if (mayOthersFall) places = [.. places.Union(places.SelectMany(it => it.TileNeighbours(state)).Where(it => it.GetUnit(state) is { } there && there.IsEnemy(enemy, state)))];
        List<IEntity> free = [.. places.Where(it => it.Id != tile.Id && (it == start || mayOthersFall || it.GetUnit(state) is not { } there || !there.IsEnemy(enemy, state)))
            .OrderByDescending(it => it.GetComponent<TileComponent>().Elevation).ThenByDescending(it => it.IsEmpty())];
        Dictionary<IEntity, int> harm = [];
        // From them a blow may go on to the unit.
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
                // Some strike an enemy, too.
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
                // It flies to its friends, and one may come there before.
                if (tile.TileNeighbours(state).FirstOrDefault(it => it.IsWalkable() && it.IsEmpty()) is { } landing) ways.Add((type, null, landing.Id, null));
                continue;
            }
            foreach (var isBeside in options.Range.OnlyAdjacent.IsTrue(enemy) && !options.IsTileTargeting ? (ReadOnlySpan<bool>)[true] : [true, false])
            {
                var from = free.Where(it => query.GetDistance(it, tile) <= 1 == isBeside && (!active.BeginsWithCharge || it == start) && FindTarget(it) != null).Take(PlacesCompared).MaxBy(GetHarm);
                if (from == null || FindTarget(from) is not { } target) continue;
                ways.Add((type, from.Id, target.Id, target == tile ? null : FindSpread()));
            }
            if (ways.Count > before || options.IsSelfCasting) continue;
            foreach (var other in beside)
                if (free.Find(from => (!active.BeginsWithCharge || from == start) && query.GetInvalidTargetReason(enemy, from, options.IsTileTargeting ? other.GetMainTile(state) : other, type).IsValid()) is { } from)
                    ways.Add((type, from.Id, options.IsTileTargeting ? other.GetMainTileId(state) : other.Id, FindSpread()));

            // Whom it is aimed at may stand before the unit, or nobody at all.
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

        // Heights, trenches and friends at hand make his blow harder or weaker.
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

    /// <summary>What fire, vines and bleeding wounds take as the unit's own turn begins, also of health that it does not have any more.</summary>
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

    /// <summary>Takes away the ground that will not last until the unit's own turn.</summary>
    private static void LetGoOut(KalnRunner trial, IEntity unit)
    {
        var state = trial.Match.GetState();
        foreach (var id in unit.GetTiles(state).SelectMany(tile => tile.GetComponent<EffectsOwnedComponent>().ActiveEffectIds).ToList())
            if (state.Get(id) is { } effect && AI.Threats.EndsBefore(state, trial.InternalBattleQuery, effect.GetComponent<EffectComponent>(), unit)) trial.OperationProcessor.RemoveEffect(effect);
    }

    private static void BeginTurn(KalnRunner trial, EventTriggerType step) => ((InputMessageProcessor)trial.InputProcessor).RunPhase(
        PhaseType.ActiveAbility, () => trial.OperationProcessor.EvaluateAbilities(step, new AbilityEntities(actor: trial.Match.GetState().GetMatchEntity())), isInternalPhase: true);

    /// <summary>What fire and the like would take of the unit if its turn began there.</summary>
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

    /// <summary>A battle to try things in, where the unit stands on that tile; none where it cannot.</summary>
    private (KalnRunner Trial, IMatchState State, IEntity Unit, IEntity Tile)? StandOn(IEntity unit, IEntity tile, bool highest)
    {
        _random.Begin(0, highest);
        var trial = (_trial ??= new(runner, _random, _decisions)).Stand();
        var state = trial.Match.GetState();
        var (standing, place) = (state.Get(unit.Id)!, state.Get(tile.Id)!);
        return Put(trial, standing, place) ? (trial, state, standing, place) : null;
    }

    /// <summary>The most that those among the enemies who burst would take of the unit if it stood there and they came beside it.</summary>
    /// <returns>Later: what they leave takes as the unit's own turn begins. None where nobody bursts, and where the unit cannot stand.</returns>
    public (IEntity First, int Count, int Most, int Later)? PredictBurstsOf(IEntity unit, IEntity tile, IReadOnlyList<IEntity> enemies)
    {
        List<IEntity> bursting = [.. enemies.Where(it => it.IsUnit() && !StaticBattleRules.ActiveAbility.IsRegularAttackThatNeedAttackStat(it.GetNormalAttackType()))];
        if (bursting.Count == 0) return null;
        try
        {
            if (StandOn(unit, tile, highest: true) is not var (trial, state, struck, place)) return null;
            // One may set off the next, so all have to be there before.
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

    /// <returns>Whether the unit can stand there.</returns>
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

    /// <summary>What the way itself would cost the unit: somebody strikes whoever leaves his side, or watches the place.</summary>
    /// <returns>None where it costs nothing. The striker is known where he stands beside the unit.</returns>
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
            // The last step of a turn would end it, and what comes then is not the way's doing.
            ((InputMessageProcessor)trial.InputProcessor).RunPhase(
                PhaseType.MoveUnit, () => trial.OperationProcessor.MoveUnit(state.Get(unit.Id)!, new UnitPosition(state.Get(tile.Id)!), null, new()), isInternalPhase: true);
            return Measure(unit, state);
        }
    }

    /// <summary>What the shots that are meant for the unit would take of it.</summary>
    /// <param name="tile">Where it would go before, which makes them weaker; none when it stays.</param>
    /// <param name="only">Of all who aim at it.</param>
    /// <returns>None where no marksman aims at it.</returns>
    public UnitForecast? PredictShots(IEntity unit, IEntity? tile = null, IEntity? only = null) =>
        PredictShots(unit, [.. AI.Threats.GetMarksmen(_battle, unit).Where(it => it.IsEnemy(unit, _battle) && (only == null || it == only))], (trial, target) =>
        {
            if (tile != null && tile.Id != target.GetMainTileId(trial.Match.GetState()))
                ((InputMessageProcessor)trial.InputProcessor).RunPhase(
                    PhaseType.MoveUnit, () => trial.OperationProcessor.MoveUnit(target, new UnitPosition(trial.Match.GetState().Get(tile.Id)), null, new()), isInternalPhase: true);
            // The shots come after the unit's turn, and count the steps that it has gone in it.
            target.GetComponent<UnitComponent>().ResetTilesMovedThisTurn();
        });

    /// <summary>What the shots of those who do not aim at the unit yet would take of it, if they did and it then stayed on that tile.</summary>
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

    /// <summary>A trial that has failed is in no state to serve again.</summary>
    private void GiveUpTrial(Exception failure)
    {
        TrialBattle.Report(failure, runner);
        _trial = null;
    }

    /// <summary>What the unit would lose if all that burst beside the tile did so as soon as it stands there.</summary>
    /// <param name="target">Whom it would strike from there; none when it is only to go.</param>
    /// <returns>None where nothing does.</returns>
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

        // A blow that is hard enough leaves nothing that could burst.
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
                // One may set off the next.
                if (state.Get(it.Id) is { } alive && !alive.IsDead(state) && state.Get(unit.Id) is { } there && !there.IsDead(state)) Use(trial, alive, there, it.GetNormalAttackType());
            return Measure(unit, state);
        }
    }

    private static bool IsWonBy(IEntity caster, IMatchState state) => state.IsMatchFinished() && state.GetMatch().WinnerId == caster.GetCurrentOwnerEntityId();

    /// <param name="state">How the battle would stand.</param>
    private void Compare(IMatchState state, IEntity caster, IEntity target, bool isFirst)
    {
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
        {
            var after = state.Get(unit.Id);
            var isChanged = after != null && (unit.Id != caster.Id || unit.Id == target.Id) && _effectsBefore.GetValueOrDefault(unit.Id) is var before && CountEffects(after, state) is var now
                // Whoever only loses what his own side has given him is not helped: much of it ends when somebody else acts.
                && (unit.IsEnemy(caster, _battle) ? now != before : now.Own > before.Own || now.Hostile < before.Hostile);
            var outcome = Measure(unit, state) with { IsChanged = isChanged };
            // A mine has no health to lose, and whoever has laid it loses it all the same.
            if (unit.IsSteppable() && !_steppedOn.Contains(unit.Id) && IsGone(unit, state)) outcome = outcome with { Least = 1, Most = 1 };
            _outcomes[unit.Id] = isFirst ? outcome : Join(_outcomes[unit.Id], outcome);
        }
    }

    /// <param name="state">How the battle would stand.</param>
    private static UnitForecast Measure(IEntity unit, IMatchState state)
    {
        var (health, shield) = (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Shield, StatPart.Current));
        var hasRisen = !IsGone(unit, state) && state.Get(unit.Id)!.GetComponent<HealthComponent>().HasDiedOnce;
        var (ofHealth, ofShield) = state.Get(unit.Id) is { } after && !after.IsDead(state) && !hasRisen
            ? (health - after.GetStat(StatType.Health, StatPart.Current), shield - after.GetStat(StatType.Shield, StatPart.Current)) : (health, shield);
        // A shell that shuts after the blow gives no health back.
        var lost = ofHealth + (ofHealth > 0 ? Math.Max(0, ofShield) : ofShield);
        (ofHealth, ofShield) = (Math.Max(0, ofHealth), Math.Max(0, ofShield));
        var isOverkill = state.Get(unit.Id)?.HasFlag(UnitFlag.Overkilled) == true;
        return new(unit.Id, health, shield, lost, lost, false)
        {
            OfHealth = (ofHealth, ofHealth), OfShield = (ofShield, ofShield), LeastUnlessBlocked = ofHealth, LeastOfShieldUnlessBlocked = ofShield, IsOverkill = isOverkill,
            MayRise = hasRisen,
        };
    }

    private static UnitForecast Join(UnitForecast one, UnitForecast other) => one with
    {
        Least = Math.Min(one.Least, other.Least), Most = Math.Max(one.Most, other.Most), IsChanged = one.IsChanged || other.IsChanged,
        OfHealth = (Math.Min(one.OfHealth.Least, other.OfHealth.Least), Math.Max(one.OfHealth.Most, other.OfHealth.Most)),
        OfShield = (Math.Min(one.OfShield.Least, other.OfShield.Least), Math.Max(one.OfShield.Most, other.OfShield.Most)),
        LeastUnlessBlocked = Math.Min(one.LeastUnlessBlocked, other.LeastUnlessBlocked),
        LeastOfShieldUnlessBlocked = Math.Min(one.LeastOfShieldUnlessBlocked, other.LeastOfShieldUnlessBlocked), IsOverkill = one.IsOverkill && other.IsOverkill, MayRise = one.MayRise || other.MayRise,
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

    /// <param name="isOnlyFire">Whoever stands there is told of it as well, however unlikely it is.</param>
    private void FindGround(IMatchState state, bool isOnlyFire = false)
    {
        foreach (var effect in state.GetPool(EntityPool.PlayingEffects))
            if (_battle.Get(effect.Id) == null && effect.TryGetComponent(out EffectComponent? component) && !StaticBattleRules.Effect.IsInvisible(component.EffectType)
                && (!isOnlyFire || component.EffectType == EffectType.Fire))
                foreach (var id in component.AppliedTargetIds)
                    if (_battle.Get(id)?.IsTile() == true) _ground.Add(id);
    }

    /// <summary>Blows that go on to others come after the one that was meant.</summary>
    private static EntityId? FindStruck(IEntity? striker, IMatchState state)
    {
        if (striker == null || !striker.IsUnit() || state.Get(striker.Id) is not { } after) return null;
        var (before, attacked) = (striker.GetComponent<UnitComponent>().UnitsAttackedThisTurn.Count, after.GetComponent<UnitComponent>().UnitsAttackedThisTurn);
        return attacked.Count > before ? attacked[before] : null;
    }

    private static bool IsGone(IEntity unit, IMatchState state) => state.Get(unit.Id) is not { } after || after.IsDead(state);

    private static int GetLeft(IEntity? unit, IMatchState state) =>
        unit == null || unit.IsDead(state) ? 0 : unit.GetStat(StatType.Health, StatPart.Current) + unit.GetStat(StatType.Shield, StatPart.Current);

    /// <returns>How the battle would stand.</returns>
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

    /// <summary>The battle as it would be if the unit had gone there.</summary>
    private KalnRunner StandAt(IEntity unit, IEntity? tile)
    {
        var trial = (_trial ??= new(runner, _random, _decisions)).Stand();
        // From here on it tells who has fallen, and risen, in this trial.
        foreach (var other in trial.Match.GetState().GetPool(EntityPool.AliveUnits)) other.GetComponent<HealthComponent>().HasDiedOnce = false;
        if (tile == null || tile.Id == unit.GetMainTile(_battle)?.Id) return trial;
        var at = tile.GetPosition(_battle);
        trial.Apply(new MoveUnitMessage(unit.Id, [new(at.Column, at.Row)], skipFlags: false));
        return trial;
    }

    /// <summary>What belongs to the end of a turn is not the ability's doing.</summary>
    /// <param name="isAllowed">Whatever speaks against the target.</param>
    private static void Use(KalnRunner trial, IEntity caster, IEntity target, ActiveAbilityType ability, bool isAllowed = false) => ((InputMessageProcessor)trial.InputProcessor).RunPhase(
        PhaseType.ActiveAbility, () => trial.OperationProcessor.ActiveAbility(caster, target, ability, new() { InvalidTargetPolicy = isAllowed ? InvalidTargetPolicy.Allow : null }), isInternalPhase: true);

    /// <returns>Those that enemies have put upon the unit, and all others before them.</returns>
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

    /// <summary>Counts what units do by themselves within an ability.</summary>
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

        /// <summary>What has been chosen since the last beginning. It tells apart what luck allows, or half of the choices would never be tried with it.</summary>
        private long _way;

        private const int Parts = 100;

        public int Seed { get; private set; }

        /// <summary>How many amounts were drawn since the last beginning.</summary>
        public int Draws { get; private set; }

        /// <summary>Since the last beginning: one of several was picked.</summary>
        public bool HasChosen { get; private set; }

        /// <summary>Since the last beginning: something has happened that is only likely.</summary>
        public bool HasTrusted { get; private set; }

        /// <summary>Since the last beginning: a blow could have been blocked.</summary>
        public bool MightBlock { get; private set; }

        /// <summary>Since the last beginning: a blow could have been critical, and need not have been.</summary>
        public bool MightBeCritical { get; private set; }

        /// <summary>Since the last beginning: with another seed something else might have come.</summary>
        public bool HangsOnSeed { get; private set; }

        /// <summary>Since the last beginning: something was neither certain nor impossible.</summary>
        public bool MightGoOtherwise { get; private set; }

        /// <param name="whateverCan">Happens, however unlikely it is.</param>
        /// <param name="picksAny">Also where a number from 0 on is drawn, as for one of several; else it is the first or the last. What may happen does in one trial and not in another.</param>
        /// <param name="onlyCertain">What is only likely does not happen.</param>
        /// <param name="triesChoices">Of several, one that was picked least often so far after the same picks before.</param>
        /// <param name="isBlowPlain">No blow is critical or blocked that need not be.</param>
        /// <param name="mayBlock">What can be blocked is, and nothing is critical that need not be.</param>
        /// <param name="weakBlows">So many of the first amounts are the smallest all the same.</param>
        /// <param name="isCritical">Each blow is critical that can be.</param>
        /// <param name="drawsAll">As in a battle.</param>
        /// <param name="prefers">Of several, the one for which this is highest.</param>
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

        /// <summary>Whether nothing has gone the same way from the last beginning to here. It counts as known from now on.</summary>
        public bool IsNewChoice() => _choices.TryAdd(~_way, 0);

        private int Choose(int n)
        {
            var picked = _choices.GetValueOrDefault(_way);
            _choices[_way] = picked + 1;
            // Late picks are seldom reached twice in the same way, and must not always begin with the first one.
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
