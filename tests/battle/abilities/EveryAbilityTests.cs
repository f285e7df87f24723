/*
 * Runs the registered abilities and effects against a small battle and reports the ones that
 * throw. Three tests walk an enum through TryAll, which builds a board, hands each registered type
 * to TryEffect, TryTriggered or TryActive, and gathers exceptions and unbalanced state into one
 * report. Meanwhile a static hook on AbilityConfiguration notes which values each ability reads,
 * and TryAll ends by comparing these with reads.json. The notes are static and not cleared between
 * tests, so a check also covers what earlier tests of the class have read. A fourth test needs no
 * battle: it looks for classes that no registration builds.
 */
using System.Collections.Concurrent;
using System.Text;
using Newtonsoft.Json.Linq;

namespace KalnBattle.Tests;

/// <summary>
/// Every effect and ability there is, once each on an ordinary board, with 1 wherever a number is configured. What they are for has tests of
/// its own; here none may fail, leave the battle out of balance, or need a value that the game's content does not give.
/// </summary>
public class EveryAbilityTests
{
    private static readonly AbilityConfiguration _ones = Ones();

    /// <summary>Each ability's own ones, and the ability by their list of levels, which copies share.</summary>
    private static readonly ConcurrentDictionary<string, AbilityConfiguration> _own = new();
    /// <summary>
    /// Compares keys by reference, because the lists all hold the same "1,1" and only their
    /// identity tells one ability from another.
    /// </summary>
    private static readonly ConcurrentDictionary<object, string> _owners = new(ReferenceEqualityComparer.Instance);
    /// <summary>
    /// Filled by the hook while abilities run. The value means nothing; the dictionary serves as a
    /// set that bears parallel writes.
    /// </summary>
    private static readonly ConcurrentDictionary<(string Ability, Enum Value), bool> _needed = new();

    /// <summary>
    /// The hook is static, so it also hears reads from battles of other tests. Those are dropped,
    /// as their lists are not in _owners.
    /// </summary>
    static EveryAbilityTests() => AbilityConfiguration.ValueNeeded = (values, value) =>
    {
        // The first variable's list is enough to find the ability, whichever value is read,
        // constants included, because Own gives all variables the same list. GetAt(0) needs the
        // check for an empty collection.
        if (values.Variables.Count > 0 && _owners.TryGetValue(values.Variables.GetAt(0).Value, out var ability)) _needed[(ability, value)] = true;
    };

    private static AbilityConfiguration Ones()
    {
        var config = new AbilityConfiguration();
        // Some abilities take one value for each tile.
        foreach (var variable in Enum.GetValues<AbilityVariableType>()) config.Add(variable, new List<string> { "1,1" });
        foreach (var constant in Enum.GetValues<AbilityConstantType>()) config.Add(constant, "1");
        return config;
    }

    /// <summary>
    /// Abilities that take their configuration from another one share its entry, so their reads are
    /// noted under the name of that other ability, and reads.json is searched for that name too.
    /// </summary>
    private static AbilityConfiguration Own(string name) => _own.GetOrAdd(StaticBattleRules.GetOverridingAbilityForConfig(name) ?? name, ability =>
    {
        var own = new AbilityConfiguration(_ones);
        // The spread makes a new list with the same content. Keeping the one from _ones would give
        // all abilities the same key in _owners, and each read would be put down to whichever came
        // last.
        List<string> levels = [.. own.Variables.GetAt(0).Value];
        // The keys are copied first, since the loop writes to the collection that they come from.
        foreach (var variable in own.Variables.Keys.ToList()) own.Variables[variable] = levels;
        _owners[levels] = ability;
        return own;
    });

    /// <summary>Units of both sides around (4, 4), and one of each far away. Units that abilities bring are called "1", as all texts are.</summary>
    private static (Battle Battle, Piece Unit, Piece Enemy) Board()
    {
        var battle = new Battle { ExpectErrors = true };
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) battle.Configuration.Abilities.Add(type, Own(type.ToString()));
        // Traits get the shared ones, which have no owner, so what they read is not noted.
        foreach (var type in Enum.GetValues<UnitTrait>()) battle.Configuration.Abilities.Add(type, _ones);
        foreach (var type in Enum.GetValues<TriggeredAbilityType>())
        {
            battle.Configuration.Abilities.Add(type, Own(type.ToString()));
            battle.Configuration.Abilities.AddEnvironmentAbility(type, Own(type.ToString()));
        }
        battle.Define("1");
        var unit = battle.Add(Battle.You, 4, 4);
        battle.Add(Battle.You, 4, 3);
        battle.Add(Battle.You, 0, 0);
        var enemy = battle.Add(Battle.Foe, 4, 5);
        battle.Add(Battle.Foe, 5, 4);
        battle.Add(Battle.Foe, 8, 8);
        battle.Start();
        foreach (var type in Enum.GetValues<EffectConfigType>()) battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(type, 1);
        return (battle, unit, enemy);
    }

    [Fact]
    public void EveryEffectComesHearsEventsAndGoes() => TryAll<EffectType>(type => Registrations.All.Build(type) != null, TryEffect);

    [Fact]
    public void EveryTriggeredAbilityHearsEventsAndRuns() => TryAll<TriggeredAbilityType>(type => Registrations.All.Build(type) != null, TryTriggered);

    [Fact]
    public void EveryActiveAbilityRuns() => TryAll<ActiveAbilityType>(type => Registrations.All.Build(type) != null, TryActive);

    /// <summary>
    /// Builds whatever the three enums register and collects the classes that come out. A concrete
    /// effect or ability class of the same assembly that is not among them fails the test, unless
    /// it is listed as known.
    /// </summary>
    [Fact]
    public void EveryClassCarriesSomething()
    {
        var registrations = Registrations.All;
        var carriers = new HashSet<Type>();
        foreach (var type in Enum.GetValues<EffectType>()) Add(registrations.Build(type));
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) Add(registrations.Build(type));
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) registrations.Build(type)?.ForEach(Add);
        // These are there for others.
        string[] known = [nameof(NoneAbility), nameof(Language.TriggeredAbility), nameof(BlockUnitMovementEffect), nameof(GenericAddEffectToOwnerAbility)];
        var idle = typeof(Registrations).Assembly.GetTypes().Where(type =>
            type is { IsClass: true, IsAbstract: false } && !carriers.Contains(type) && !known.Contains(type.Name) &&
            (type.IsAssignableTo(typeof(IEffect)) || type.IsAssignableTo(typeof(ITriggeredAbility)) || type.IsAssignableTo(typeof(IActiveAbility))));
        Assert.Empty(idle.Select(type => type.Name));

        // Build gives null for a type without a registration. That is entered as object, which is
        // no effect or ability and so hides nothing.
        void Add(object? carrier) => carriers.Add(carrier?.GetType() ?? typeof(object));
    }

    /// <param name="attempt">Gets the battle, the ability, a unit that has it, and an enemy next to it.</param>
    private static void TryAll<T>(Func<T, bool> exists, Action<Battle, T, IEntity, IEntity> attempt) where T : struct, Enum
    {
        var failures = new StringBuilder();
        var (battle, unit, enemy) = Board();
        foreach (var type in Enum.GetValues<T>())
        {
            // Enum values without a registration are passed over and do not count as failures.
            if (!exists(type)) continue;
            try
            {
                attempt(battle, type, unit.Entity, enemy.Entity);
                // Must stay inside the try: it throws, and the catch turns that into a line that
                // names the type.
                VerifyBalance(battle.State);
                // An effect is removed again at the end of its attempt, so the board serves for
                // the next one while both units live. After abilities, deaths and failures a new
                // board is built, so that one type cannot spoil the next.
                if (typeof(T) == typeof(EffectType) && unit.IsAlive && enemy.IsAlive) continue;
            }
            catch (Exception e)
            {
                failures.AppendLine($"{type}: {e.GetType().Name}: {e.Message} {Where(e)}");
            }
            (battle, unit, enemy) = Board();
        }
        Assert.True(failures.Length == 0, failures.ToString());
        VerifyContentKnowsNeeds();
    }

    /// <summary>An ability fails in the middle of a battle when it misses a value.</summary>
    private static void VerifyContentKnowsNeeds()
    {
        // Climbs from the output folder until reads.json is found. Without one, the folder becomes
        // null at the root and Path.Combine throws.
        var folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder, "content", "game", "abilities", "reads.json"))) folder = Path.GetDirectoryName(folder)!;
        var known = JObject.Parse(File.ReadAllText(Path.Combine(folder, "content", "game", "abilities", "reads.json")))["$reads"]!;
        // Looks one way only: a value that is listed but was not read here is no fault. An ability
        // without an entry counts as "/", which lists nothing, so all its reads are reported.
        var unknown = _needed.Keys.Where(need => !Words(need).Contains(need.Value.ToString())).GroupBy(need => need.Ability, need => need.Value.ToString());
        Assert.Equal("", string.Join('\n', unknown.Select(needs => $"{needs.Key} needs {string.Join(' ', needs)}: ./play content reads writes it into reads.json").Order(StringComparer.Ordinal)));

        // "nrOfHits / minDmg maxDmg": constants, then variables.
        string[] Words((string Ability, Enum Value) need) => ((string?)known[need.Ability] ?? "/").Split('/')[need.Value is AbilityConstantType ? 0 : ^1].Split(' ');
    }

    private static void TryTriggered(Battle battle, TriggeredAbilityType type, IEntity unit, IEntity enemy)
    {
        // These two belong to the ground, so the unit's tile takes its place as owner and caster
        // in all that follows.
        if (type is TriggeredAbilityType.BrokenIce or TriggeredAbilityType.SwampBlockMovement) unit = unit.GetMainTile(battle.State)!;
        var processor = battle.Runner.OperationProcessor;
        foreach (var part in battle.Runner.AbilitiesDatabase.GetTriggered(type))
        {
            part.GetLocalizationData(new(1), Attack(battle.State, unit, enemy, unit));
            // The answers are thrown away; asking must merely not fail, whatever the event.
            foreach (var trigger in Enum.GetValues<EventTriggerType>())
                if (trigger != EventTriggerType.Custom) part.ShouldTrigger(Attack(battle.State, unit, enemy, unit), trigger);
        }
        processor.AddTriggeredAbility(unit, type, new(1));
        processor.EvaluateAbilities(unit, unit, unit, EventTriggerType.AbilityInit, null);
        // Runs the ability directly, whether or not one of the events above would have set it off.
        processor.TriggerAbility(unit, type, Attack(battle.State, unit, enemy, unit), default, ignoreUnitHavingAbility: true);
    }

    private static void TryActive(Battle battle, ActiveAbilityType type, IEntity unit, IEntity enemy)
    {
        var processor = battle.Runner.OperationProcessor;
        processor.AddActiveAbility(unit, type, new(1));
        var ability = battle.Runner.AbilitiesDatabase.GetActive(type);
        ability.GetLocalizationData(new(1), Attack(battle.State, unit, enemy, unit));
        ability.GetPossibleTargetTiles(unit, unit.GetMainTile(battle.State));
        // The enemy next to the unit is the target even for abilities that could not aim at it, so
        // that their code runs all the same.
        processor.ActiveAbility(unit, enemy, type, new() { InvalidTargetPolicy = InvalidTargetPolicy.Allow });
    }

    private static void TryEffect(Battle battle, EffectType type, IEntity unit, IEntity enemy)
    {
        var (state, processor, action) = (battle.State, battle.Runner.OperationProcessor, battle.Runner.EffectsDatabase.GetEffect(type));
        var isOnTile = type is EffectType.BlockEnteringUnits or EffectType.BrokenIceBlocker ||
            StaticBattleRules.Effect.GetReplaceableEffectType(type) == ReplaceableEffectType.TileEffect;
        var effect = processor.AddEffect(unit, isOnTile ? unit.GetMainTile(state)! : unit, WithAllParts, type, new() { Turns = 3 }).EffectAdded;
        // An effect that was not added leaves nothing to ask or remove, and passes.
        if (effect == null) return;
        // The owner attacks in the first pass and is attacked in the second, so bonuses for attack
        // and for defence both meet an owner on either side.
        foreach (var (caster, target) in new[] { (unit, enemy), (enemy, unit) })
        {
            var attack = Attack(state, caster, target, unit) with { Effect = effect };
            action.DamageBonusForAttack(attack);
            action.CappedDamageBonusForAttack(attack);
            action.PiercingBonusForAttack(attack);
            action.DamageMalusForDefense(attack);
            action.CappedDamageMalusForDefense(attack);
            action.HealBonus(attack);
            action.HitsBonusForAttack(attack, effect);
            action.RangeBonusForMovement(attack, effect);
            action.RangeBonusForDangerZone(attack, effect);
            action.CritChanceBonus(attack);
            action.AdditionalHits(attack, effect, isPrediction: true);
            action.GetOverrideDamageProfile(attack, effect);
            action.GetLocalizationData(action.GetAbilityState(effect), attack);
            // The events really run and may hurt or kill somebody, which is why TryAll looks
            // whether both units still live.
            foreach (var trigger in Enum.GetValues<EventTriggerType>()) processor.EvaluateAbilities(trigger, attack);
        }
        processor.RemoveEffect(effect);

        IEntity WithAllParts(EntityId id, EffectType _)
        {
            // Gives the effect entity the components that various effect classes may look up,
            // whether this one uses them or not. The bond goes to the enemy.
            var entity = Blueprints.StatModifierEffect(id);
            entity.GetComponent<StatModifierComponent>().IsDynamic = action is ADynamicStatModifierEffect;
            entity.AddComponent(new StatOverrideComponent { StatType = StatType.Movement });
            entity.AddComponent(new MultiValueStatEntryComponent());
            entity.AddComponent(new AbilityStatModifierComponent { VarOrConst = (AbilityVariableType?)AbilityVariableType.extraDmg });
            entity.AddComponent(new BondComponent { BondedEntityId = enemy.Id });
            return entity;
        }
    }

    /// <summary>
    /// Describes the first hit of a normal attack whose 10 damage all reaches health. The owner is
    /// passed separately, since it may be the target instead of the caster.
    /// </summary>
    private static AbilityEntities Attack(IMatchState state, IEntity caster, IEntity target, IEntity owner) => new(
        caster: caster, actor: caster, target: target, owner: owner, casterTiles: caster.GetTiles(state), targetTiles: target.GetTiles(state),
        currentAbilityOrEffect: ActiveAbilityType.Brem_NormalAttack, activePlayer: state.GetCurrentPlayer(), hitIndex: 0, initialDamage: 10, totalDamage: 10,
        healthDamage: 10, damageProfile: DamageProfileType.Physical);

    private static void VerifyBalance(IMatchState state)
    {
        if (state.InAtomicMode) throw new InvalidOperationException("It leaves the battle in an atomic group");
        if (state.IsAutomaticEffectUpdatesPaused) throw new InvalidOperationException("It leaves effect updates paused");
        if (state.HasCurrentAttack()) throw new InvalidOperationException("It leaves an attack open");
        if (state.InSimulationMode) throw new InvalidOperationException("It leaves the battle in a what-if");
    }

    /// <summary>The innermost line of the battle's own code.</summary>
    private static string Where(Exception e) =>
        e.StackTrace?.Split('\n').FirstOrDefault(line => line.Contains("/src/battle/abilities/"))?.Trim().Split("/src/battle/")[^1] ?? "";
}
