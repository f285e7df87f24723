using System.Globalization;

namespace KalnBattle.Tests;

/// <summary>Battles in which abilities and effects are configured, given and tried in a few words.</summary>
public abstract class AbilityBench
{
    /// <summary>What steps of a test do counts as attacks in melee, but for hits from afar.</summary>
    private readonly AbilityConfiguration _attack = new() { AttackRangeType = AttackRangeType.Melee };

    protected AbilityBench()
    {
        Battle.Configuration.Abilities.Add(ActiveAbilityType.None, _attack);
        // Fire and some traits have abilities of their own.
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 0");
        Configure(TriggeredAbilityType.Daemon, "blockChance 0, blockDmgPct 0");
    }

    protected Battle Battle { get; } = new();
    protected DSLFactory DSL => Battle.DSL;

    /// <summary>
    /// As in "extraDmg 5 8, range 2, unitId Rat": variables with their values by level, and constants of the same name with the first of them.
    /// One value may be a list, as in "dmg 5/3/2".
    /// </summary>
    public static AbilityConfiguration Numbers(string text)
    {
        var config = new AbilityConfiguration();
        foreach (var entry in text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var (name, values) = (entry.Split(' ')[0], entry.Replace('/', ',').Split(' ')[1..]);
            var isVariable = Enum.TryParse(name, out AbilityVariableType variable);
            var isConstant = Enum.TryParse(name, out AbilityConstantType constant);
            if (!isVariable && !isConstant) throw new ArgumentException($"There is no number {name}");
            if (isVariable && Array.TrueForAll(values, value => int.TryParse(value.Split(',')[0], CultureInfo.InvariantCulture, out _)))
                config.Add(variable, [.. values]);
            if (isConstant) config.Add(constant, values[0]);
        }
        return config;
    }

    protected void Configure(TriggeredAbilityType type, string numbers)
    {
        var abilities = Battle.Configuration.Abilities;
        if (StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type)) abilities.AddEnvironmentAbility(type, Numbers(numbers));
        else abilities.Add(type, Numbers(numbers));
    }

    protected void Configure(ActiveAbilityType type, string numbers) => Battle.Configuration.Abilities.Add(type, Numbers(numbers));

    /// <summary>Gives the unit the ability from the start.</summary>
    protected static Action<UnitConfiguration> With(TriggeredAbilityType type, int level = 1, params UnitTrait[] traits) => unit =>
    {
        unit.PassiveAbilities.Add(type);
        unit.PassiveAbilityLevel = new(level);
        unit.Traits.AddRange(traits);
    };

    /// <summary>With the abilities that belong to it.</summary>
    protected static Action<UnitConfiguration> With(params ActiveAbilityType[] types) => unit => unit.ActiveAbilities.AddRange(types);

    protected static Action<UnitConfiguration> With(params UnitTrait[] traits) => unit => unit.Traits.AddRange(traits);
    protected static Action<UnitConfiguration> Of(UnitFaction faction) => unit => unit.Faction = faction.ToString();

    protected static int Now(IEntity unit, StatType stat) => unit.GetStat(stat, StatPart.Current);

    protected TargetsSelector Get(Piece unit) => DSL.Get(unit.Entity);

    /// <summary>Puts an effect on the target in the name of the unit, as its ability at that level does.</summary>
    protected void AddEffect(EffectType type, Piece source, IEntity target, int level = 1, Piece? bondedTo = null, int? turns = null) => Battle.Run(
        DSL.AddEffect(
            type, DSL.Direct(new AbilityStateReference(level)), Get(source), DSL.Get(target),
            new AddEffectBehaviourOptions { BondedEntity = bondedTo == null ? null : Get(bondedTo), Turns = turns is { } count ? DSL.Direct(count) : null }),
        source);

    protected void AddEffect(EffectType type, Piece source, Piece target, int level = 1, Piece? bondedTo = null, int? turns = null) =>
        AddEffect(type, source, target.Entity, level, bondedTo, turns);

    /// <summary>An attack with attack damage, in which all events of attacks happen. It is a shot unless the two stand side by side.</summary>
    protected void Hit(Piece attacker, Piece target, int damage = 10, int hits = 1, DamageProfileType profile = DamageProfileType.Physical)
    {
        _attack.AttackRangeType = Battle.Runner.BattleQuery.AreUnitsInMelee(attacker.Entity, target.Entity) ? AttackRangeType.Melee : AttackRangeType.Ranged;
        Battle.Run(DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.Direct(damage), profile, hits, ActiveAbilityType.None), attacker, target);
        _attack.AttackRangeType = AttackRangeType.Melee;
        Settle();
    }

    /// <summary>Lets everything happen that waits for the end of a message: deaths, reactions to damage, delayed abilities.</summary>
    protected void Settle() => ((InputMessageProcessor)Battle.Runner.InputProcessor).RunPhase(PhaseType.Cheat, () => { });

    /// <summary>Raises an event as if the unit used the ability on the target.</summary>
    protected void Raise(EventTriggerType trigger, Piece caster, Piece target, AbilityOrEffect? ability = null)
    {
        var (state, type) = (Battle.State, ability ?? ActiveAbilityType.None);
        Battle.Runner.OperationProcessor.EvaluateAbilities(trigger, new AbilityEntities(
            caster: caster.Entity, actor: caster.Entity, target: target.Entity, casterTiles: caster.Entity.GetTiles(state),
            targetTiles: target.Entity.GetTiles(state), currentAbilityOrEffect: type, triggerAbilityOrEffect: type));
        Settle();
    }
}
