/*
 * Checks the operations that change health, armour, shields, traits and block values, by their
 * results and by what they write to the log. The constructor places a healer and a unit with 100
 * health side by side, lets the tested operations run and stubs their neighbours: the questions
 * say yes, the predictions hand the asked amount back, and TransformUnit applies its modifiers
 * directly. Limits such as the maximum health are therefore left to the operations themselves.
 * Tests override single stubs, and TakeLog separates one step from the next.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class HealingAndStatTests
{
    private readonly MatchBench _bench = new();
    private readonly IEntity _healer, _unit;

    public HealingAndStatTests()
    {
        _healer = _bench.Unit(_bench.Human, "00");
        _unit = _bench.Unit(_bench.Human, "10");
        Health.Initialize(100);
        // The worth of healing is measured in power. Restoring 20 of 100 health gives 33 * 0.2 =
        // 6.6, which is recorded as 7.
        _unit.GetComponent<UnitComponent>().Power = 33;
        _bench.Run("HealUnit", "CreateShield", "DestroyShield", "AddTrait", "RemoveTrait");
        foreach (var question in new[] { "EntityCanBeHealed", "EntityCanBeRepaired", "EntityCanHaveArmorRestored", "EntityCanBeStolenFrom" })
            _bench.Attack[question] = _ => true;
        // Hands back the full amount even if less is missing, so it is the operation that has to
        // stop at the maximum.
        _bench.Prediction["PredictHeal"] = args => new HealPredictionResult(0, (int)args[3]!);
        _bench.Prediction["PredictRepair"] = args => new RepairPredictionResult(0, 0, (int)args[3]!, (int)args[3]!);
        _bench.Prediction["PredictArmorRestore"] = args => new ArmorRestorePredictionResult(0, (int)args[2]!);
        // Reports 2 whatever the unit had, so that the number in a result can be traced to this
        // call.
        _bench.Operations["RemoveUnitEffects"] = args =>
        {
            ((IEntity)args[0]!).GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Clear();
            return new OperationResult { RemovedUnitEffects = 2 };
        };
        // Applies the modifiers at once and logs each, so changes of stats made through it can be
        // read from the unit.
        _bench.Operations["TransformUnit"] = args =>
        {
            var unit = (IEntity)args[0]!;
            foreach (var modifier in (List<StatModifier>)args[1]!)
            {
                _bench.Log.Add($"{modifier}");
                unit.ApplyStatModifier(modifier);
            }
            return null;
        };
    }

    private HealthComponent Health => _unit.GetComponent<HealthComponent>();

    /// <summary>
    /// At 90 of 100 health 20 heals 10. The cursed unit gains nothing, even when its effects are
    /// removed in the same heal, but is told about because it was wounded. At full health the
    /// removal alone is worth telling, and without it there is silence. A value of 120 has to read
    /// as 100 in the end.
    /// </summary>
    [Theory]
    [InlineData(60, 20, false, false, 20, 0, true)]
    [InlineData(90, 20, false, false, 10, 0, true)]
    [InlineData(60, 20, true, false, 0, 0, true)]
    [InlineData(60, 20, true, true, 0, 2, true)]
    [InlineData(100, 20, false, true, 0, 2, true)]
    [InlineData(100, 20, false, false, 0, 0, false)]
    [InlineData(120, 20, false, false, 0, 0, false)]
    public void HealingIsToldWhenItChangesSomethingOrMightHave(
        int health, int amount, bool cursed, bool removeEffects, int healed, int removed, bool isTold)
    {
        Health.RemainingValue = health;
        // The curse is entered into the unit and the state by hand, without the operation that
        // adds effects, so nothing about it gets into the log.
        if (cursed)
        {
            var effect = Blueprints.Effect((EntityId)_bench.State.GetMatch().NextId());
            effect.GetComponent<EffectComponent>().EffectType = EffectType.Cursed;
            _unit.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Add(effect.Id);
            _bench.State.Add(effect);
        }
        var result = _bench.Processor.HealUnit(_healer, _bench.Board[1, 0], amount, HealScope.Unit, removeEffects);
        Assert.Equal(healed, result.TotalHeal);
        Assert.Equal(Math.Min(100, health + healed), Health.RemainingValue);
        var told = $"HealInfo {(int)_unit.Id} UnitStats_RemainingHealth={Health.RemainingValue} UnitStats_RemovedNegativeUnitEffects={removed} " +
            $"UnitStats_WasWoundedBeforeHeal={(health < 100 ? 1 : 0)} Amount={healed} Caster_Id={(int)_healer.Id} UnitStats_NumberOfMembers=1\n!HealthChanged\n!UnitHealed";
        Assert.Equal(isTold ? told : "", _bench.TakeLog());
        // The other rows heal less or nothing, so this worth belongs to the rows that heal 20.
        if (healed == 20) Assert.Equal(7, _healer.GetComponent<UnitComponent>().ActionsOverUnitsByEntityId[_unit.Id].PowerRestored);
    }

    [Fact]
    public void WhoeverIsBeyondHelpGetsNone()
    {
        var armor = _unit.GetComponent<ArmorComponent>();
        armor.Initialize(50);
        (Health.RemainingValue, armor.RemainingValue) = (90, 20);
        // A refusal comes before everything else: although health and armour are missing and
        // effects should go, nothing changes and nothing is told.
        foreach (var question in new[] { "EntityCanBeHealed", "EntityCanBeRepaired", "EntityCanHaveArmorRestored" }) _bench.Attack[question] = _ => false;
        _bench.Processor.HealUnit(_healer, _unit, 5, HealScope.Unit, removeEffects: true);
        _bench.Make<RepairUnitOperation>().Execute(_healer, _unit, 5, HealScope.Unit, removeEffects: true);
        _bench.Make<RestoreUnitArmorOperation>().Execute(_healer, _unit, 5, null);
        Assert.Equal((90, 20, ""), (Health.RemainingValue, armor.RemainingValue, _bench.TakeLog()));
    }

    [Fact]
    public void RepairsGiveHealthAndArmourAndCountArmourHalf()
    {
        var armor = _unit.GetComponent<ArmorComponent>();
        armor.Initialize(50);
        (Health.RemainingValue, armor.RemainingValue) = (90, 20);
        // The 20 counts for health and for armour separately. Health stops at its maximum after
        // 10, while armour takes all 20 and rises to 40 of 50.
        var result = _bench.Make<RepairUnitOperation>().Execute(_healer, _unit, 20, HealScope.Unit, removeEffects: false);
        Assert.Equal((10, 20), (result.TotalHeal, result.TotalArmorRepair));
        // 33 / 10 + 33 * 0.4 / 2 = 9.9
        Assert.Equal(10, _healer.GetComponent<UnitComponent>().ActionsOverUnitsByEntityId[_unit.Id].PowerRestored);
        var unit = _unit.GetComponent<UnitComponent>();
        // Totals are kept on the repaired unit, while the number of repairs carried out belongs to
        // the healer.
        Assert.Equal((10, 20, 1, 1), (unit.TotalHealed, unit.TotalArmorRepaired, unit.TimesRepaired, _healer.GetComponent<UnitComponent>().TotalMechanicRepairActions));
        Assert.Equal(["RepairInfo", "!UnitRepaired", "!HealthChanged"], _bench.Log.Select(entry => entry.Split(' ')[0]));

        // Nothing is missing any more; what harms it can still go.
        armor.RemainingValue = 50;
        _bench.TakeLog();
        _bench.Make<RepairUnitOperation>().Execute(_healer, _unit, 20, HealScope.Unit, removeEffects: false);
        Assert.Empty(_bench.Log);
        // Now there is something to tell, but health has not changed, so its event is missing.
        // Removing effects does not count as a repair either, and TimesRepaired stays at 1.
        _bench.Make<RepairUnitOperation>().Execute(_healer, _unit, 20, HealScope.Unit, removeEffects: true);
        Assert.Equal(["RepairInfo", "!UnitRepaired"], _bench.Log.Select(entry => entry.Split(' ')[0]));
        Assert.Equal(1, unit.TimesRepaired);

        // Missing armour is enough for a repair to count, although health is full. Of the 20
        // offered, 5 fit.
        armor.RemainingValue = 45;
        _bench.Make<RepairUnitOperation>().Execute(_healer, _unit, 20, HealScope.Unit, removeEffects: false);
        Assert.Equal((50, 2), (armor.RemainingValue, unit.TimesRepaired));
    }

    /// <summary>
    /// The kinds must be equal unless one side is Universal. Asking for null means any kind.
    /// </summary>
    [Theory]
    [InlineData(DamageType.Magical, DamageType.Physical, 0)]
    [InlineData(DamageType.Universal, DamageType.Physical, 5)]
    [InlineData(DamageType.Magical, DamageType.Universal, 5)]
    [InlineData(DamageType.Magical, null, 5)]
    public void ArmourOfAnotherKindIsNotRestored(DamageType own, DamageType? asked, int expected)
    {
        var armor = _unit.GetComponent<ArmorComponent>();
        armor.Initialize(50);
        (armor.RemainingValue, armor.Type) = (20, own);
        Assert.Equal(expected, _bench.Make<RestoreUnitArmorOperation>().Execute(_healer, _unit, 5, asked).TotalArmorRepair);
        // A refused kind leaves no trace in the log, while a restoration makes two entries.
        Assert.Equal(expected == 0 ? 0 : 2, _bench.Log.Count);
    }

    [Fact]
    public void AShieldReplacesTheOldOneAndMayAddToIt()
    {
        var shield = _unit.GetComponent<ShieldComponent>();
        _bench.Processor.CreateShield(_unit, 10, friendly: true, null, (EntityId)7, ActiveAbilityType.Burrowers, combineAmount: true);
        // A friendly shield does not drive away effects.
        Assert.DoesNotContain(_bench.Operations.Calls, call => call.Operation == "RemoveUnitEffects");
        // The old shield is used up, yet combining gives 10 + 5 = 15: the amount it was created
        // with counts, not what is left of it.
        shield.RemainingValue = 0;
        _bench.Processor.CreateShield(_unit, 5, friendly: true, null, (EntityId)7, null, combineAmount: true);
        Assert.Equal(15, shield.RemainingValue);
        // The shield came from 7, so a request in the name of 8 must leave it alone.
        _bench.Processor.DestroyShield(_unit, (EntityId)8);
        Assert.Equal(15, shield.RemainingValue);
        _bench.TakeLog();

        // From here on the call shows up in the log with its arguments, which the stub of the
        // constructor does not do.
        _bench.Note("RemoveUnitEffects");
        // Although combining is asked for, the old 15 are not added: this shield has another
        // source and is not friendly. It also removes effects, and the type it came from is passed
        // along with that call.
        _bench.Processor.CreateShield(_unit, 4, friendly: false, EffectType.Fire, null, TriggeredAbilityType.Dragon, combineAmount: true);
        Assert.Equal(4, shield.RemainingValue);
        Assert.Equal($"RemoveUnitEffects({(int)_unit.Id}, True, True, Fire)", _bench.Log[^2]);
        Assert.Equal(
            $"ChangeStats {(int)_unit.Id} UnitStats_ShieldIsFriendly=0 UnitStats_ShieldCreatedByEffect=0 UnitStats_ShieldSourceTriggeredAbility={(int)TriggeredAbilityType.Dragon}",
            _bench.Log[^1]);
    }

    /// <summary>
    /// A sum of 120 gives 40 each. With room for 20 in the first, the remaining 100 are shared as
    /// 50 and 50. From a sum of 10 each gets 3 and the odd point is lost. The last row shows that
    /// the order of the units does not matter.
    /// </summary>
    [Theory]
    [InlineData("10 40 70", "80 80 80", "40 40 40")]
    [InlineData("10 40 70", "20 60 80", "20 50 50")]
    [InlineData("1 2 7", "10 10 10", "3 3 3")]
    [InlineData("70 10 40", "80 80 80", "40 40 40")]
    public void HealthIsSpreadEvenlyAsFarAsThereIsRoom(string values, string maxima, string expected)
    {
        var units = new List<IEntity>();
        foreach (var (value, maximum) in values.Split(' ').Zip(maxima.Split(' ')))
        {
            // The units go into the second row, because the healer and the other unit already
            // stand in the first.
            var unit = _bench.Unit(_bench.Human, $"{units.Count}1");
            unit.GetComponent<HealthComponent>().Initialize(int.Parse(maximum));
            unit.GetComponent<HealthComponent>().RemainingValue = int.Parse(value);
            units.Add(unit);
        }
        _bench.Make<EqualizeStatOperation>().Execute(units, new Stat(StatType.Health, StatPart.Current));
        Assert.Equal(expected, string.Join(' ', units.Select(unit => unit.GetComponent<HealthComponent>().RemainingValue)));
    }

    [Fact]
    public void StolenHealthIsDamageAndHealsOthers()
    {
        // The loss comes as -30 but reaches ApplyDamage as 30, and the gain of 6 lifts the healer
        // from 4 to 10. The maximum has to rise as well and ends at 12.
        _bench.Prediction["PredictStealStat"] = _ => new StealPredictionResult(100, -30, new(new()
        {
            [_healer] = new(4, 10, 6, 2),
        }, 0));
        _healer.GetComponent<HealthComponent>().RemainingValue = 4;
        var damage = 0;
        // Losing health has to go through the damage operation and not through a plain change of
        // the stat, so the stub records what arrives there.
        _bench.Operations["ApplyDamage"] = args =>
        {
            Assert.True((bool)args[3]!);
            damage = ((DamageAppliedResult)args[2]!).HealthDamage;
            return default(OperationResult);
        };
        var result = _bench.Make<StealStatOperation>().Execute(
            _healer, _unit, [[_healer]], StatType.Health, StatType.Health, StatAddMode.Add, 30, null, null);
        Assert.Equal((30, 6), (damage, result.TotalHeal));
        Assert.Equal((10, 12), (_healer.GetStat(StatType.Health, StatPart.Current), _healer.GetStat(StatType.Health, StatPart.Maximum)));
    }

    [Fact]
    public void TraitsBringAbilitiesAndTakeThemAlong()
    {
        _unit.GetComponent<UnitComponent>().Id = "wyrm";
        // The level and the multiplier of the ability come from the unit's configuration, which is
        // found by this id.
        _bench.Configuration.Units.Add(new() { Id = "wyrm", PassiveAbilityLevel = new(4), AbilityVariablesMultiplierPercentage = 150 });
        _bench.Note("AddTriggeredAbility", "RemoveTriggeredAbility");
        var id = (int)_unit.Id;
        _bench.Processor.AddTrait(_unit, UnitTrait.Dragon, isTemporary: false);
        // The trait is already there, so the second call adds no ability and tells nothing: the
        // log keeps its two entries.
        _bench.Processor.AddTrait(_unit, UnitTrait.Dragon, isTemporary: false);
        Assert.Equal(2, _bench.Log.Count);
        Assert.StartsWith($"AddTriggeredAbility({id}, Dragon, AbilityState {{ Level = 4, VariableMultiplierPercentage = 150", _bench.Log[0]);
        Assert.Equal($"ChangeStats {id} UnitStats_AddTrait={(int)UnitTrait.Dragon}", _bench.Log[1]);

        // A temporary grant is recorded beside the lasting one.
        _bench.Processor.AddTrait(_unit, UnitTrait.Dragon, isTemporary: true);
        _bench.TakeLog();
        Assert.Single(_unit.GetComponent<UnitComponent>().TemporaryTraits);
        // Ending the temporary grant leaves the lasting one in force, so the ability stays and
        // nothing is told. The next removal ends the trait itself, and the ability goes before the
        // change is told.
        _bench.Processor.RemoveTrait(_unit, UnitTrait.Dragon, isTemporary: true);
        Assert.True(_unit.HasTrait(UnitTrait.Dragon));
        Assert.Empty(_unit.GetComponent<UnitComponent>().TemporaryTraits);
        Assert.Empty(_bench.Log);
        _bench.Processor.RemoveTrait(_unit, UnitTrait.Dragon, isTemporary: false);
        Assert.Equal($"RemoveTriggeredAbility({id}, Dragon)\nChangeStats {id} UnitStats_RemoveTrait={(int)UnitTrait.Dragon}", _bench.TakeLog());
    }

    [Fact]
    public void ContributionsToBlocksAreTold()
    {
        var operation = _bench.Make<AddOrRemoveMultiStatOperation>();
        List<MultiValueStatChangeEntry> entries = [new(StatType.BlockChance, 30, (EntityId)7)];
        operation.Execute(_unit, entries, isHidden: true, add: true);
        // A removal is told with int.MinValue as the change instead of the 30, and with a count of
        // -1.
        operation.Execute(_unit, entries, isHidden: false, add: false);
        // In a simulation nothing may be told, so the third call has no line below.
        _bench.State.InSimulationMode = true;
        operation.Execute(_unit, entries, isHidden: false, add: true);
        Assert.Equal(
            $"""
            ChangeStats {(int)_unit.Id} UnitStats_Transformed=1 UnitStats_Modification_Hidden=1 UnitStats_BlockChance_Values_Change=30 UnitStats_BlockChance_Values_Entity=7 UnitStats_BlockChance_Values=1
            ChangeStats {(int)_unit.Id} UnitStats_Transformed=1 UnitStats_BlockChance_Values_Change=-2147483648 UnitStats_BlockChance_Values_Entity=7 UnitStats_BlockChance_Values=-1
            """, _bench.TakeLog());
    }
}
