/*
 * Checks how damage and death play out on a MatchBench, down to the order of events in its log.
 * DamageTests gives the prediction steps fixed answers, so that health and draws can be worked out
 * by hand. It then drives the processor through StartAttack, a damage operation and FinishAttack,
 * or calls ApplyDamage directly. Damage that downs a unit leaves a pending death, while DeathTests
 * calls KillUnit itself and compares the logged steps and the state left behind. xUnit builds a
 * new instance for each test case, so benches, units and queues start fresh.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Damage is predicted as it comes: nothing raises or lowers it.</summary>
public class DamageTests
{
    private readonly MatchBench _bench = new();
    private readonly IEntity _attacker, _target;
    /// <summary>
    /// Critical rolls, used up in the order in which hits ask for them. Once the queue is empty a
    /// roll is not critical, so a test that enqueues nothing gets ordinary hits.
    /// </summary>
    private readonly Queue<bool> _criticals = [];
    /// <summary>
    /// What the damage calculation was handed, hit by hit. Tests read ForceOverkill, PreventBlock
    /// and the like here because the result built below does not carry them.
    /// </summary>
    private readonly List<DealDamageInfo> _hits = [];
    /// <summary>
    /// Overwritten by each calculated hit, so after an attack it holds the last one.
    /// </summary>
    private DamageAppliedResult _applied;

    public DamageTests()
    {
        _bench.Run(
            "StartAttack", "FinishAttack", "AttackDamage", "AbilityDamage", "DealDamage", "ApplyDamage", "DirectDamage", "TransferDamage", "TransferHit",
            "DiscardHit", "RegisterAttack", "RegisterBlock", "RegisterDamage");
        _attacker = _bench.Unit(_bench.Human, "00");
        _target = _bench.Unit(_bench.Computer, "10");
        // The transfer tests show that a unit from the bench starts with 10 health. With 100 the
        // target survives several hits, and the remaining health shows the damage dealt.
        _target.GetComponent<HealthComponent>().Initialize(100);
        _bench.State.StartPhase(PhaseType.ActiveAbility);

        // Hands the damage back unchanged even for a critical hit, so a critical of 3 still costs
        // 3 health and shows only in flags and counters.
        _bench.Prediction["CalculateCriticalDamage"] = args => new CritDamageInfo((int)args[2]!, _criticals.TryDequeue(out var critical) && critical);
        // Minimum and maximum are the same number, so resolving the prediction leaves nothing to
        // chance. A request without damage predicts 0.
        _bench.Prediction["PredictAttack"] = args =>
        {
            var damage = ((AttackPredictionRequest)args[0]!).Damage ?? 0;
            return new DamagePredictionResult { TotalDamage = new(damage, damage) };
        };
        // Adds "damage" to the draws, as the calculation below adds "block". Together they let a
        // test check in which order random numbers would be used.
        _bench.Prediction["RandomlyResolveMinMaxDamage"] = args =>
        {
            _bench.Draws.Add("damage");
            return ((MinMaxDamage)args[0]!).Min;
        };
        _bench.Prediction["CalculateAbilityDamage"] = args => args[0];
        _bench.Prediction["CalculateDirectDamage"] = args => args[0];
        // Puts the whole damage into health and none into armour. A forced block is reported in
        // the result but does not lower the amount, and a hit is the first one when its index is
        // 0.
        _bench.Prediction["CalculateDamageOperation"] = args =>
        {
            var info = (DealDamageInfo)args[2]!;
            _bench.Draws.Add("block");
            _hits.Add(info);
            return _applied = new(
                info.DamageType, info.DamageProfileType, info.HitIndex, info.HitIndex == 0, info.Damage, 0, 0, info.ForceBlock, false, info.DidCrit, false, false,
                info.PreventLeftoverHits, null, info.Source, info.InitialDamage);
        };
    }

    private HealthComponent Health => _target.GetComponent<HealthComponent>();

    /// <summary>
    /// Without a maximum the damage is one fixed amount and no range is drawn: Options(1, 7) leads
    /// to the draws "damage" and "block", while Options(4, 3, 8) draws "3-9" before them.
    /// </summary>
    private static AttackDamageOptions Options(int hits, int minimum, int? maximum = null) => new(new HitDamage(minimum, maximum, null)) { WeaponHits = hits };

    /// <summary>
    /// A finished result for ApplyDamage, which skips the prediction delegates. The last argument,
    /// the initial damage, counts the health part alone, so Hit(4, armor: 2) gives 4 there.
    /// </summary>
    private static DamageAppliedResult Hit(int health, int armor = 0, bool critical = false, bool overkill = false, bool force = false) => new(
        DamageType.Physical, DamageProfileType.Flame, 0, true, health, armor, 0, false, false, critical, overkill, force, false, null, default, health);

    /// <summary>
    /// Runs one whole attack. The current attack is fetched before FinishAttack ends it, and the
    /// same object is returned so that its totals can still be read.
    /// </summary>
    private OngoingAttack Attack(AttackDamageOptions options)
    {
        _bench.Processor.StartAttack(_attacker, _target, default);
        _bench.Processor.AttackDamage(_attacker, _target, ActiveAbilityType.NormalAttack, options);
        var attack = _bench.State.GetCurrentAttack()!;
        _bench.Processor.FinishAttack(_attacker, _target, default);
        return attack;
    }

    [Fact]
    public void ASeriesOfCriticalHitsEndsWithTheFirstOrdinaryOne()
    {
        // Hits one and two are critical, the third roll is false and ends the series, and the
        // fourth hit does not roll. That leaves the last true in the queue.
        foreach (var critical in new[] { true, true, false, true }) _criticals.Enqueue(critical);
        var attack = Attack(Options(4, 3, 8));
        Assert.Equal((2, 12, 4, false), (attack.TotalCrits, attack.TotalDamage, attack.CurrentHitIndex, attack.IsCriticalDamageAllowed));
        Assert.Single(_criticals);
        // The range 3 to 8 is drawn as "3-9", so the upper bound is exclusive. The draw yields 3
        // here, and four hits of 3 make 12 damage and leave 88 health.
        Assert.Equal(["3-9", "damage", "block"], _bench.Draws.Take(3));
        Assert.Equal([3, 3, 3, 3], attack.IndividualHitDamage);
        Assert.Equal(88, Health.RemainingValue);
        Assert.Equal(2, _attacker.GetComponent<UnitComponent>().NumCritHitsMadeThisTurn);
    }

    [Theory]
    [InlineData(false, "4 0,4 4,4 8")]
    [InlineData(true, "4 0 overkill unarmoured unblocked critical,4 4 overkill unarmoured unblocked critical,4 8 overkill unarmoured unblocked critical")]
    public void EachHitIsAsTheAttackWantsIt(bool special, string expected)
    {
        // The NoBlocking trait of the profile is what makes the hits "unblocked"; the attack
        // options themselves say nothing about blocking.
        if (special) _bench.Query["GetDamageProfileOrDefault"] = _ => new DamageProfile(DamageProfileType.Blast, 0, [DamageTrait.NoBlocking]);
        for (var i = 0; i < 3; i++) _criticals.Enqueue(special);
        Attack(Options(3, 4) with { ForceOverkill = special, BypassArmor = special, PreventLeftoverHits = special });
        Assert.Equal(expected, Tell());

        // The ability's hits must be told apart from the attack's, so the earlier ones are dropped
        // before the second half.
        _hits.Clear();
        _bench.Processor.StartAttack(_attacker, _target, default);
        _bench.Processor.AbilityDamage(_attacker, _target, ActiveAbilityType.Burrowers, new()
        {
            Damage = new(4, 4, null), Hits = 3, ForceOverkill = special, ArmorFirst = special, PreventLeftoverHits = special,
        });
        // Abilities are to pass on the same wishes, with ArmorFirst in place of BypassArmor, but
        // without critical hits.
        Assert.Equal(expected.Replace(" critical", ""), Tell());

        // Writes a hit as its damage, the damage of the hits before it, and its flags, so three
        // hits of 4 read "4 0,4 4,4 8". The word "overkill" needs both ForceOverkill and
        // PreventLeftoverHits, so losing either one on the way fails the test.
        string Tell() => string.Join(',', _hits.Select(hit => $"{hit.Damage} {hit.PreviousHitsDamage}" + (hit.ForceOverkill && hit.PreventLeftoverHits ? " overkill" : "")
            + (hit.BypassArmor || hit.ArmorFirst ? " unarmoured" : "") + (hit.PreventBlock ? " unblocked" : "") + (hit.DidCrit ? " critical" : "")));
    }

    [Fact]
    public void OneHitAndWhatReactsToIt()
    {
        Attack(Options(1, 7));
        var (attacker, target) = ((int)_attacker.Id, (int)_target.Id);
        Assert.Equal(["damage", "block"], _bench.Draws);
        // The exact order matters: effects that react to a trigger see the state of that moment.
        // Entries with an exclamation mark are triggers, and the braces enclose what happens
        // within the damage, so AttackHit comes after it has closed. The two dollar signs let
        // single braces stand as plain text.
        Assert.Equal(
            $$"""
            !PreAttack
            !PreAttackHit
            !PreAttackDamageHit
            !PreDamageTaken
            Damage {{target}} {
            UnitDamaged {{target}} UnitStats_RemainingHealth=93 UnitStats_RemainingArmor=0 UnitStats_RemainingShield=0 UnitStats_NumberOfMembers=1 Attack_DidCrit=0 Attack_DidBlock=0 Attack_DidEvade=0 Attack_WasOverkill=0 Attack_Is_First_Hit=1 Attack_WasMemberKilled=0 Attacker_Id={{attacker}} Target_Id={{target}} Amount=7 DamageProfileType=0 Active_Ability_Type={{(int)ActiveAbilityType.NormalAttack}}
            !HealthChanged
            !DamageTaken
            }
            !AttackHit
            !FinalDamage
            !Attack
            !AttackDamageAttack
            """, _bench.TakeLog());
    }

    [Fact]
    public void ADiscardedHitDealsNothingAndStillCounts()
    {
        _bench.OnTrigger = (trigger, entities) =>
        {
            if (trigger == EventTriggerType.PreAttackHit && entities.HitIndex == 0) _bench.Processor.DiscardHit(_target);
        };
        var attack = Attack(Options(2, 5));
        // The first hit keeps its place with 0 damage and still moves the index on to 2, but
        // raises no AttackHit. The second costs 5 of 100 health.
        Assert.Equal([0, 5], attack.IndividualHitDamage);
        Assert.Equal((2, 95), (attack.CurrentHitIndex, Health.RemainingValue));
        Assert.Single(_bench.Log, "!AttackHit");
    }

    [Fact]
    public void ATransferredHitStrikesTheOtherInFull()
    {
        var other = _bench.Unit(_bench.Computer, "11");
        _bench.OnTrigger = (trigger, entities) =>
        {
            // Passes on hits aimed at the first target only, so a hit on the other unit is not
            // transferred again.
            if (trigger == EventTriggerType.PreAttackHit && entities.Target == _target)
                _bench.Processor.TransferHit(_attacker, _target, [other], TriggeredAbilityType.Dragon);
        };
        Attack(Options(1, 4));
        // The first target keeps its 100 health and the other drops from 10 to 6. Both draws are
        // made twice, although one unit is hurt.
        Assert.Equal((100, 6), (Health.RemainingValue, other.GetComponent<HealthComponent>().RemainingValue));
        Assert.Equal(["damage", "block", "damage", "block"], _bench.Draws);
        Assert.Contains($"TransferDamage {(int)other.Id} Caster_Id={(int)_attacker.Id} Original_Target_Id={(int)_target.Id} Final_Target_Id={(int)other.Id}", _bench.Log);
    }

    [Fact]
    public void BonusHitsFollowAndTheFirstHitsBonusesAreSpent()
    {
        _attacker.GetComponent<UnitComponent>().Bonus.Add(UnitBonus.FirstAttackCritical);
        _target.GetComponent<UnitComponent>().Bonus.Add(UnitBonus.FirstDefenseBlock);
        _bench.OnTrigger = (trigger, entities) =>
        {
            // Asks for bonus hits at index 0 alone; otherwise the bonus hits could ask for more in
            // their turn.
            if (trigger == EventTriggerType.AttackHit && entities.HitIndex == 0) _attacker.GetComponent<UnitComponent>().PendingBonusHits = 2;
        };
        var attack = Attack(Options(1, 5));
        // One weapon hit and two bonus hits bring the index to 3. The last hit, a bonus one,
        // prevents leftover hits, and the block bonus is spent on a single block.
        Assert.Equal((3, true), (attack.CurrentHitIndex, attack.DidBlock));
        Assert.True(_applied.IsPreventLeftoverHits);
        Assert.Empty(_attacker.GetComponent<UnitComponent>().Bonus);
        Assert.Empty(_target.GetComponent<UnitComponent>().Bonus);
        Assert.Equal(1, _target.GetComponent<UnitComponent>().TotalBlocksMade);
    }

    [Fact]
    public void DamageMustBelongToTheAttack()
    {
        var info = new DealDamageInfo { Damage = 5 };
        // Refused because no attack is running. The next call is refused too, since the running
        // attack is aimed at another tile; both leave an error and the health untouched.
        _bench.Processor.DealDamage(_attacker, _target, info);
        _bench.Processor.StartAttack(_attacker, _bench.Board[4, 0], default);
        _bench.Processor.DealDamage(_attacker, _target, info);
        Assert.Equal(2, _bench.Errors.Count);
        Assert.Equal(100, Health.RemainingValue);
        // Marked as outside the attack, the same damage is accepted while that other attack is
        // still running.
        _bench.Processor.DealDamage(_attacker, _target, info with { IsOutsideAttack = true });
        Assert.Equal(95, Health.RemainingValue);
        _bench.Processor.FinishAttack(_attacker, _bench.Board[4, 0], default);
        // The attack has already been finished by the line before, so this second call adds the
        // third error.
        _bench.Processor.FinishAttack(_attacker, _bench.Board[4, 0], default);
        Assert.Equal(3, _bench.Errors.Count);
    }

    /// <summary>
    /// The numbers are damage, critical, expected health, overkill and starting health. Impervious
    /// ignores even 300 with overkill, yet a critical 10 takes it from 100 to 0. Resilient stops at
    /// 1, whether the damage is 300 or exactly 100, unless the hit is overkill or the unit already
    /// stood at 1. Hero is the plain case: 100 less 10, untouched by the armour of 20, because the
    /// hit is already health damage.
    /// </summary>
    [Theory]
    [InlineData(UnitTrait.Impervious, 10, false, 100)]
    [InlineData(UnitTrait.Impervious, 10, true, 0)]
    [InlineData(UnitTrait.Impervious, 300, false, 100, true)]
    [InlineData(UnitTrait.Resilient, 300, false, 1)]
    [InlineData(UnitTrait.Resilient, 100, false, 1)]
    [InlineData(UnitTrait.Resilient, 300, false, 0, true)]
    [InlineData(UnitTrait.Resilient, 300, false, 0, false, 1)]
    [InlineData(UnitTrait.Invincible, 10, false, 100)]
    [InlineData(UnitTrait.Hero, 10, false, 90)]
    public void SomeTraitsProtect(UnitTrait trait, int damage, bool critical, int expected, bool overkill = false, int health = 100)
    {
        Health.RemainingValue = health;
        _target.GetComponent<UnitComponent>().Traits.Add(trait);
        _target.GetComponent<ArmorComponent>().Initialize(20);
        _bench.Processor.ApplyDamage(_attacker, _target, Hit(damage, critical: critical, overkill: overkill), false);
        Assert.Equal((expected, overkill && expected == 0), (Health.RemainingValue, _target.HasFlag(UnitFlag.Overkilled)));
        // Only what is meant to keep somebody dead does so.
        Assert.False(_target.HasFlag(UnitFlag.PreventRevive));
    }

    [Fact]
    public void TheInvincibleAreHurtByWhatTheyStepOn()
    {
        _target.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Invincible);
        // The reason in the source decides: the same hit of 10 without it leaves an Invincible
        // unit at 100.
        _bench.Processor.ApplyDamage(_attacker, _target, Hit(10) with { Source = new(_attacker.Id, null, DamageReason.Steppable, null) }, false);
        Assert.Equal(90, Health.RemainingValue);
    }

    [Fact]
    public void AKillIsRecordedOnceAfterTheDamageIsTold()
    {
        _bench.Note("AddScore");
        _target.GetComponent<UnitComponent>().Power = 10;
        // 130 damage against 100 health leaves 30 over, which is kept on the unit. The forced
        // overkill is what adds PreventRevive; overkill alone does not, as the trait cases show.
        _bench.Processor.ApplyDamage(_attacker, _target, Hit(130, overkill: true, force: true), false);
        Assert.Equal(
            ["!PreDamageTaken", "Damage", "UnitDamaged", "!PendingDeathAdded", "!HealthChanged", "!DamageTaken", "AddScore(DamageScoreEvent", "}"],
            _bench.Log.Select(entry => entry.Split(' ')[0]));
        var unit = _target.GetComponent<UnitComponent>();
        Assert.Equal(30, Assert.Single(unit.LeftOverDamage).Damage.HealthDamage);
        Assert.True(_target.HasFlag(UnitFlag.Overkilled) && _target.HasFlag(UnitFlag.PreventRevive) && _target.IsDowned());
        var data = _attacker.GetComponent<UnitComponent>().ActionsOverUnitsByEntityId[_target.Id];
        Assert.Equal((true, 10, 10), (data.killedByUnit, data.PowerDamaged, data.PowerKilled));
        // Quests count them.
        Assert.Equal((1, true), (_attacker.GetComponent<UnitComponent>().TotalUnitsKilled, Health.HasDiedOnce));

        _bench.TakeLog();
        // A downed unit takes no more damage and tells nothing, but the hit is still kept as
        // leftover damage. There must be no second pending death, or the unit would be killed
        // twice.
        _bench.Processor.ApplyDamage(_attacker, _target, Hit(5), false);
        Assert.Empty(_bench.Log);
        Assert.Equal(2, unit.LeftOverDamage.Count);
        Assert.Single(_bench.State.GetPendingDeaths());
    }

    [Fact]
    public void TransferredDamageSparesTheFirstTarget()
    {
        var other = _bench.Unit(_bench.Computer, "11");
        _bench.OnTrigger = (trigger, entities) =>
        {
            if (trigger == EventTriggerType.PreDamageTaken && entities.Target == _target)
                _bench.Processor.TransferDamage(_attacker, _target, [other], TriggeredAbilityType.Dragon, 0);
        };
        _bench.Processor.ApplyDamage(_attacker, _target, Hit(4, armor: 2, overkill: true), false);
        // Health and armour damage move together, so the other unit loses 4 + 2 of its 10. The
        // first target is not marked as overkilled, although the hit was, and its damage is still
        // told with an amount of 0.
        Assert.Equal((100, 4, false), (Health.RemainingValue, other.GetComponent<HealthComponent>().RemainingValue, _target.HasFlag(UnitFlag.Overkilled)));
        Assert.Contains("Amount=0", _bench.Log[^2]);
    }

    [Fact]
    public void AbilityDamageHasNoCriticalHits()
    {
        _criticals.Enqueue(true);
        _bench.Processor.StartAttack(_attacker, _target, default);
        // Aims at a tile, and the unit standing there is hurt: two hits of 6 leave 88 health. The
        // waiting critical roll stays in the queue because abilities never ask for it.
        _bench.Processor.AbilityDamage(_attacker, _bench.Board[1, 0], ActiveAbilityType.Burrowers, new() { Damage = new(6, 6, null), Hits = 2 });
        Assert.Equal((88, 1), (Health.RemainingValue, _criticals.Count));
        Assert.Equal([DamageProfileType.None], _bench.State.GetCurrentAttack()!.AppliedDamageProfiles);
        Assert.DoesNotContain("!PreAttackDamageHit", _bench.Log);
    }

    [Fact]
    public void HitsOnAMachineAreToldOneByOne()
    {
        var machine = Blueprints.Machine((EntityId)_bench.State.GetMatch().NextId());
        _bench.State.Add(machine);
        // Evaluated anew at each hit: the first finds the machine standing and destroys it, the
        // second finds it downed and does not. So one pending death is expected from two hits.
        // Unlike with units, AttackHit falls inside the braces.
        _bench.Prediction["ResolveMachineHit"] = _ => new MachineHitInfo(machine.HasFlag(UnitFlag.Downed) is false, false);
        _bench.Make<MachineDamageOperation>().Execute(_attacker, machine, ActiveAbilityType.Burrowers, hits: 2, destroyChance: 100);
        var (id, attacker) = ((int)machine.Id, (int)_attacker.Id);
        Assert.Equal(
            $$"""
            !PreAttackHit
            MachineDamage {{id}} Burrowers {
            MachineHit {{id}} Attacker_Id={{attacker}} Attack_WasMachineDestroyed=1
            !PendingDeathAdded
            !AttackHit
            }
            !PreAttackHit
            MachineDamage {{id}} Burrowers {
            MachineHit {{id}} Attacker_Id={{attacker}}
            !AttackHit
            }
            """, _bench.TakeLog());

        // A hit that damages without destroying must add the Damaged effect, once for the single
        // hit.
        _bench.Prediction["ResolveMachineHit"] = _ => new MachineHitInfo(IsDestroyed: false, IsDamaged: true);
        _bench.Make<MachineDamageOperation>().Execute(_attacker, machine, ActiveAbilityType.Burrowers, hits: 1, destroyChance: 0);
        Assert.Single(_bench.Operations.Calls, call => call.Operation == "AddEffect" && call.Arguments.Contains(EffectType.Damaged));
    }
}

/// <summary>
/// Calls KillUnit directly, without damage or an attack before it, so health and the Downed flag
/// change only where a test sets them or the death itself does.
/// </summary>
public class DeathTests
{
    private readonly MatchBench _bench = new();
    private readonly IEntity _killer, _unit;

    public DeathTests()
    {
        _killer = _bench.Unit(_bench.Human, "00");
        _unit = _bench.Unit(_bench.Computer, "10", UnitTrait.Hero);
        _bench.Run("PreventDeath");
        _bench.Note("RemoveEffects", "ProcessVictoryPointEvent", "AddScore", "UnregisterEntityFromTriggers", "ReviveUnit");
    }

    /// <summary>
    /// Cuts each entry at the first space or opening bracket, leaving the bare names so that order
    /// can be compared without ids and arguments.
    /// </summary>
    private string[] Happened() => [.. _bench.Log.Select(entry => entry.Split(' ', '(')[0])];

    [Fact]
    public void ADeathInItsOrder()
    {
        _bench.Processor.KillUnit(_killer, _unit, KillUnitOperationOptions.ForReplaceUnit);
        // PreUnitDeath comes before anything is removed, so an ability can still step in, while
        // UnitDeath is raised when the unit has left the board.
        Assert.Equal(
            [
                "!PreUnitDeath", "!PreUnitDeath_2", "RemoveEffects", "DirectlyKillUnit", "ProcessVictoryPointEvent", "AddScore", "RemoveUnitFromTiles",
                "RemoveUnit", "!UnitRemoved", "RemoveEffects", "!UnitDeath", "!UnitDefeated", "RemoveEffects", "UnregisterEntityFromTriggers", "!PostUnitKill",
            ], Happened());
        Assert.True(_bench.State.IsInPool(_unit, EntityPool.DeadUnits) && _unit.HasFlag(UnitFlag.Dead) && _unit.GetComponent<UnitComponent>().KilledThisTurn);
        // With no attack running, the defeat counts as one in range.
        Assert.Equal((0, 1), (_killer.GetComponent<UnitComponent>().UnitsDefeatedInMelee, _killer.GetComponent<UnitComponent>().UnitsDefeatedInRange));
        Assert.Equal([_unit.Id], _bench.Computer.GetComponent<DraftingComponent>().UnitsDeadBeforeLastDrafting);
        _bench.TakeLog();
        // Killing a unit that is already dead must change nothing: it leaves an error and no log
        // entries.
        _bench.Processor.KillUnit(_killer, _unit);
        Assert.Empty(_bench.Log);
        Assert.Single(_bench.Errors);
    }

    [Fact]
    public void WhoStepsOnAMineHasDefeatedNobody()
    {
        _bench.Processor.KillUnit(_killer, _bench.Unit(_bench.Computer, "20", UnitTrait.Steppable));
        Assert.Equal(0, _killer.GetComponent<UnitComponent>().UnitsDefeatedInRange);
    }

    [Fact]
    public void WhoWasBroughtBackIsWorthNothing()
    {
        _unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Resurrected);
        _bench.Processor.KillUnit(_killer, _unit);
        Assert.Empty(Happened().Intersect(["ProcessVictoryPointEvent", "AddScore"]));
        Assert.True(_bench.State.IsInPool(_unit, EntityPool.DeadUnits));
    }

    [Fact]
    public void ADeathCanBePreventedOnce()
    {
        _bench.Processor.PreventDeath(_unit, enable: true);
        // Set by hand because no damage was dealt; without it the check that the flag is cleared
        // would prove nothing.
        _unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Downed);
        _bench.Processor.KillUnit(_killer, _unit);
        // The first ChangeStats switches the protection on, the second uses it up. The death stops
        // after PreUnitDeath, and the unit stays in the alive pool.
        Assert.Equal(["ChangeStats", "!PreUnitDeath", "ChangeStats"], Happened());
        Assert.False(_unit.IsDowned()); // it can be hurt again
        Assert.EndsWith("UnitStats_PreventDeath=0", _bench.Log[^1]);
        Assert.True(_bench.State.IsInPool(_unit, EntityPool.AliveUnits));
    }

    [Fact]
    public void AUnitCanBeRevivedOrBroughtBack()
    {
        _unit.GetComponent<UnitComponent>().PendingRevive = new PendingRevive { Health = 3 };
        _bench.Processor.KillUnit(_killer, _unit);
        // A pending revive replaces the rest of the death, and it is cleared so that it cannot
        // serve a second time.
        Assert.Equal(["!PreUnitDeath", "ReviveUnit", "!PostUnitKill"], Happened());
        Assert.Null(_unit.GetComponent<UnitComponent>().PendingRevive);

        _bench.TakeLog();
        _bench.OnTrigger = (trigger, _) =>
        {
            // Health regained during UnitDeath brings the unit back: the steps after UnitDefeated,
            // from the last RemoveEffects to PostUnitKill, must not run.
            if (trigger == EventTriggerType.UnitDeath) _unit.GetComponent<HealthComponent>().RemainingValue = 5;
        };
        _bench.Processor.KillUnit(_killer, _unit);
        Assert.Equal("!UnitDefeated", _bench.Log[^1]);
    }

    /// <summary>Abilities that revive look at what a death leaves behind.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SomeDeathsAreForGood(bool isForGood)
    {
        _bench.Processor.KillUnit(_killer, _unit, isForGood ? KillUnitOperationOptions.ForReplaceUnit : KillUnitOperationOptions.ForDefault);
        Assert.Equal((isForGood, isForGood), (_unit.HasFlag(UnitFlag.Overkilled), _unit.HasFlag(UnitFlag.PreventRevive)));
    }

    [Fact]
    public void OnlyWhatCannotBeRevivedDiesInAnAtomicGroup()
    {
        var steppable = _bench.Unit(_bench.Computer, "11", UnitTrait.Steppable);
        // While the counter is raised, a unit that could still be revived may not die: the hero's
        // death is refused with the one error, and the steppable dies at once.
        _bench.State.IncreaseAtomicModeCounter();
        _bench.Processor.KillUnit(_killer, _unit);
        _bench.Processor.KillUnit(_killer, steppable);
        Assert.Equal((true, false), (_unit.IsAlive(_bench.State), steppable.IsAlive(_bench.State)));
        Assert.Single(_bench.Errors);
    }
}
