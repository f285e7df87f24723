/*
 * Turns the bonuses that subclasses describe into plain numbers for attacks, healing, repairs and
 * movement. Each public method first checks by flag whether the class overrides the matching hook,
 * then calls the hook with the ability state of the effect, tests the trigger of the result and
 * calculates its formulas. Null means no bonus at any of these steps. The flags are found by
 * reflection, once for a type in the shared dictionary, and then kept in the effect object. A new
 * hook therefore needs a virtual method, a member of Hooks with the same name and a public method
 * that asks for it.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace KalnBattle;

// The bonuses of effects to attacks, healing, repairs and movement. During every attack each active effect is asked once for each of its targets, and that target is the owner in the conditions and amounts here.
public partial class BaseEffect
{
    /// <summary>
    /// Shared by all battles in the process. Threads that meet a new type together may both search
    /// it, but the result depends on the type alone.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, Hooks> _hooksByType = new();

    // The members that the class overrides. Most effects have no bonus and no reaction, and must be skipped as fast as possible.
    private Hooks Overridden => _overridden ??= _hooksByType.GetOrAdd(GetType(), FindOverridden);
    /// <summary>
    /// Null means not looked up yet. Zero is a valid result, for a class without any hook, so it
    /// cannot serve as that mark.
    /// </summary>
    private Hooks? _overridden;

    /// <summary>Whether the effect itself may react to events.</summary>
    public bool HandlesEvents =>
        Has(Hooks.CreateHandleTriggerAbilities | Hooks.CreateHandleTriggerAbilitiesInternal | Hooks.CreateRemoveEffectTrigger);

    /// <summary>Whether the effect may react to events for its targets.</summary>
    public bool ReactsForTargets => Has(Hooks.CreateTargetTrigger);

    /// <summary>
    /// A subclass returns null for no bonus. The name must stay equal to the member of Hooks, or
    /// the override is not noticed.
    /// </summary>
    protected virtual EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) => null;
    protected virtual CappedEffectBonus? CreateEffectCappedDamageBonusForAttack(AbilityState abilityState, IEntity effect) => null;

    /// <summary>The bonus to damage on the defender's side.</summary>
    protected virtual EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) => null;

    /// <inheritdoc cref="CreateEffectDamageMalusForDefense"/>
    protected virtual CappedEffectBonus? CreateEffectCappedDamageMalusForDefense(AbilityState abilityState, IEntity effect) => null;

    /// <summary>The bonus to healing and repairs.</summary>
    protected virtual EffectBonus? CreateEffectHealBonus(AbilityState abilityState) => null;

    protected virtual EffectBonus? CreateEffectHitsBonusForAttack(AbilityState abilityState, IEntity effect) => null;
    protected virtual EffectRangeBonus? CreateRangeBonusForMovement(AbilityState abilityState, IEntity owner, IEntity effect) => null;
    protected virtual EffectRangeBonus? CreateRangeBonusForDangerZone(AbilityState abilityState, IEntity owner, IEntity effect) => null;
    protected virtual EffectBonus? CreateCritChanceBonus(AbilityState abilityState, IEntity effect) => null;
    protected virtual EffectAdditionalHits? CreateAdditionalHits(AbilityState abilityState, IEntity effect) => null;
    protected virtual EffectOverrideDamageProfileType? CreateOverrideDamageProfile(AbilityState abilityState, IEntity effect) => null;
    /// <summary>
    /// Shares its name with the public method below, and so with one flag. The public one does not
    /// set it, because FindOverridden skips methods declared in BaseEffect.
    /// </summary>
    protected virtual EffectBonus? PiercingBonusForAttack(AbilityState abilityState, IEntity effect) => null;

    /// <summary>The points of armour that the attack ignores, when its damage bonus applies.</summary>
    protected virtual IAmountFormula? IgnoreArmorForAttack(AbilityState abilityState, IEntity effect) => null;

    /// <summary>
    /// IgnoreArmorForAttack has no flag of its own. It is read after the damage bonus has been
    /// found and its trigger holds, so a class that overrides it must override
    /// CreateEffectDamageBonusForAttack too.
    /// </summary>
    public DamageBonus? DamageBonusForAttack(in AbilityEntities entities)
    {
        // The flag comes before GetAbilityState, which queries the battle and logs an error when
        // the state is missing. Effects without this bonus pay for neither.
        if (!Has(Hooks.CreateEffectDamageBonusForAttack)) return null;
        var abilityState = GetAbilityState(entities.Effect);
        if (CreateEffectDamageBonusForAttack(abilityState, entities.Effect) is not { } bonus || !Holds(bonus.Trigger, entities)) return null;
        return new DamageBonus
        {
            Multiplier = bonus.Multiplicator?.Calculate(entities),
            Addition = bonus.Addition?.Calculate(entities),
            Sources = bonus.Sources?.Select(entities) ?? [],
            AbilityOrEffect = bonus.AbilityOrEffect,
            ModifierSourceType = DamageModifierSource.Effect,
            IgnoreArmor = IgnoreArmorForAttack(abilityState, entities.Effect)?.Calculate(entities),
            Override = bonus.Override?.Calculate(entities),
        };
    }

    public DamageBonus? CappedDamageBonusForAttack(in AbilityEntities entities) =>
        Has(Hooks.CreateEffectCappedDamageBonusForAttack)
            ? ToDamageBonus(CreateEffectCappedDamageBonusForAttack(GetAbilityState(entities.Effect), entities.Effect), entities)
            : null;

    /// <summary>
    /// When the trigger holds but there is no Addition, the result is a bonus of 0, not null.
    /// </summary>
    public PiercingBonus? PiercingBonusForAttack(in AbilityEntities entities) =>
        Has(Hooks.PiercingBonusForAttack)
        && PiercingBonusForAttack(GetAbilityState(entities.Effect), entities.Effect) is { } bonus && Holds(bonus.Trigger, entities)
            ? new PiercingBonus(bonus.Addition?.Calculate(entities) ?? 0)
            : null;

    /// <summary>
    /// Unlike the bonus for attacks, this one passes on a Subtraction but no Override and no
    /// ignored armour; a hook that sets an Override here has no effect with it.
    /// </summary>
    public DamageBonus? DamageMalusForDefense(in AbilityEntities entities)
    {
        if (!Has(Hooks.CreateEffectDamageMalusForDefense)) return null;
        if (CreateEffectDamageMalusForDefense(GetAbilityState(entities.Effect), entities.Effect) is not { } bonus || !Holds(bonus.Trigger, entities))
            return null;
        return new DamageBonus
        {
            Multiplier = bonus.Multiplicator?.Calculate(entities),
            Subtraction = bonus.Subtraction?.Calculate(entities),
            Addition = bonus.Addition?.Calculate(entities),
            Sources = bonus.Sources?.Select(entities) ?? [],
            AbilityOrEffect = bonus.AbilityOrEffect,
        };
    }

    public DamageBonus? CappedDamageMalusForDefense(in AbilityEntities entities) =>
        Has(Hooks.CreateEffectCappedDamageMalusForDefense)
            ? ToDamageBonus(CreateEffectCappedDamageMalusForDefense(GetAbilityState(entities.Effect), entities.Effect), entities)
            : null;

    /// <summary>
    /// The hook receives the ability state but not the effect, so whatever depends on the single
    /// effect must be in the trigger or the formulas, which get the entities. Sources stay null
    /// when there are none, while the damage bonuses give an empty list.
    /// </summary>
    public HealBonus? HealBonus(in AbilityEntities entities)
    {
        if (!Has(Hooks.CreateEffectHealBonus)) return null;
        if (CreateEffectHealBonus(GetAbilityState(entities.Effect)) is not { } bonus || !Holds(bonus.Trigger, entities)) return null;
        return new HealBonus
        {
            Multiplier = bonus.Multiplicator?.Calculate(entities),
            Addition = bonus.Addition?.Calculate(entities),
            Sources = bonus.Sources?.Select(entities),
            AbilityOrEffect = bonus.AbilityOrEffect,
        };
    }

    /// <summary>
    /// Repairs use the same hook and trigger as healing. The fields are copied one by one, so a
    /// field added to HealBonus must be added here as well.
    /// </summary>
    public RepairBonus? RepairBonus(in AbilityEntities entities) => HealBonus(entities) is { } bonus
        ? new RepairBonus { Multiplier = bonus.Multiplier, Addition = bonus.Addition, Sources = bonus.Sources, AbilityOrEffect = bonus.AbilityOrEffect }
        : null;

    /// <summary>
    /// The ability state comes from the effect in the entities, but the hook gets the separate
    /// parameter. Both must be the same effect, or the level and the bonus will not belong
    /// together.
    /// </summary>
    public HitsBonus? HitsBonusForAttack(in AbilityEntities entities, IEntity effect)
    {
        if (!Has(Hooks.CreateEffectHitsBonusForAttack)) return null;
        if (CreateEffectHitsBonusForAttack(GetAbilityState(entities.Effect), effect) is not { } bonus || !Holds(bonus.Trigger, entities)) return null;
        return new HitsBonus
        {
            Addition = bonus.Addition?.Calculate(entities),
            Minimum = bonus.Minimum?.Calculate(entities),
            Override = bonus.Override?.Calculate(entities),
            Reset = bonus.Reset,
            Sources = bonus.Sources?.Select(entities),
            AbilityOrEffect = bonus.AbilityOrEffect,
        };
    }

    /// <summary>
    /// The range fields are handed over as they are, without a calculation. The owner is passed to
    /// the hook because it may decide by the unit that moves.
    /// </summary>
    public RangeBonus? RangeBonusForMovement(in AbilityEntities entities, IEntity effect) =>
        Has(Hooks.CreateRangeBonusForMovement)
            ? ToRangeBonus(CreateRangeBonusForMovement(GetAbilityState(entities.Effect), entities.Owner, effect), entities)
            : null;

    public RangeBonus? RangeBonusForDangerZone(in AbilityEntities entities, IEntity effect) =>
        Has(Hooks.CreateRangeBonusForDangerZone)
            ? ToRangeBonus(CreateRangeBonusForDangerZone(GetAbilityState(entities.Effect), entities.Owner, effect), entities)
            : null;

    public ChanceBonus? CritChanceBonus(in AbilityEntities entities) =>
        Has(Hooks.CreateCritChanceBonus)
        && CreateCritChanceBonus(GetAbilityState(entities.Effect), entities.Effect) is { } bonus && Holds(bonus.Trigger, entities)
            ? new ChanceBonus(bonus.Addition?.Calculate(entities) ?? 0)
            : null;

    /// <summary>
    /// A prediction must give a fixed number, so its damage has equal ends: 12 becomes 12 to 12. A
    /// real attack gets the calculated minimum and maximum, such as 8 to 16.
    /// </summary>
    public AdditionalHits? AdditionalHits(in AbilityEntities entities, IEntity effect, bool isPrediction)
    {
        if (!Has(Hooks.CreateAdditionalHits)) return null;
        if (CreateAdditionalHits(GetAbilityState(entities.Effect), effect) is not { } bonus || !Holds(bonus.Trigger, entities)) return null;
        // A bonus that names no number of hits counts as one hit.
        var hits = bonus.Hits?.Calculate(entities) ?? 1;
        var prediction = bonus.PredictionDamage.Calculate(entities);
        return new AdditionalHits
        {
            Hits = hits,
            PredictionDamage = prediction,
            Damage = isPrediction ? new(prediction, prediction) : new(bonus.Damage.CalculateMin(entities), bonus.Damage.CalculateMax(entities)),
            DamageProfileType = bonus.DamageProfileType.Select(entities) ?? DamageProfileType.None,
            ForceOverkill = bonus.ForceOverkill,
            MaxDamage = bonus.DamageCap?.Calculate(entities),
        };
    }

    /// <summary>
    /// Null leaves the choice of the damage profile to the caller.
    /// </summary>
    public DamageProfileType? GetOverrideDamageProfile(in AbilityEntities entities, IEntity effect) =>
        Has(Hooks.CreateOverrideDamageProfile)
        && CreateOverrideDamageProfile(GetAbilityState(entities.Effect), effect) is { } bonus && Holds(bonus.Trigger, entities)
            ? bonus.DamageProfileType
            : null;

    /// <summary>
    /// Bonuses are asked for and not set off by an event, so the trigger is tested with Custom, as
    /// in ShouldBeActive. A condition that waits for some other event type will not fit here.
    /// </summary>
    private static bool Holds(AbilityTrigger trigger, in AbilityEntities entities) => trigger.ShouldTrigger(entities, EventTriggerType.Custom);

    /// <summary>
    /// Multiplicator and Max are calculated without a null check, so a capped bonus must set both.
    /// The result carries the cap alone, with no addition or multiplier.
    /// </summary>
    private static DamageBonus? ToDamageBonus(CappedEffectBonus? bonus, in AbilityEntities entities) =>
        bonus is { } capped && Holds(capped.Trigger, entities)
            ? new DamageBonus { CapModifier = capped.Multiplicator.Calculate(entities), Cap = capped.Max.Calculate(entities) }
            : null;

    /// <summary>
    /// Here a missing trigger means that the bonus holds without a condition. The other bonuses
    /// must have one, as Holds calls it directly.
    /// </summary>
    private static RangeBonus? ToRangeBonus(EffectRangeBonus? bonus, in AbilityEntities entities) =>
        bonus is { } range && (range.Trigger == null || Holds(range.Trigger, entities))
            ? new RangeBonus { ExtraRange = range.ExtraRange, ExtraRangeCondition = range.ExtraRangeCondition, ReduceRange = range.ReduceRange }
            : null;

    /// <summary>
    /// True if at least one of the given flags is set, which lets HandlesEvents ask for three at
    /// once.
    /// </summary>
    internal bool Has(Hooks hook) => (Overridden & hook) != 0;

    /// <summary>
    /// Collects the flags of one class. ContaminatedEffect overrides CreateHandleTriggerAbilities
    /// and gets that flag, so HandlesEvents is true for it; SynapseEffect overrides none of the
    /// named members and gets 0.
    /// </summary>
    private static Hooks FindOverridden(Type type)
    {
        var overridden = default(Hooks);
        // The reflected method is the most derived one, so its declaring type tells whether any
        // class below BaseEffect overrides it. An override in a class between the two counts as
        // well.
        foreach (var method in type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            if (Enum.TryParse(method.Name, out Hooks hook) && method.DeclaringType != typeof(BaseEffect) && IsDeclared(type, method)) overridden |= hook;
        // The base CreateRemoveEffectTrigger reads EndsWhen. A class that overrides just the
        // property would otherwise seem to have no removal event, and HandlesEvents would be
        // false. The next line does the same for ReactsWhen and the reactions for targets.
        if (IsOverridden(nameof(EndsWhen))) overridden |= Hooks.CreateRemoveEffectTrigger;
        if (IsOverridden(nameof(ReactsWhen))) overridden |= Hooks.CreateTargetTrigger;
        return overridden;

        bool IsOverridden(string property) =>
            type.GetProperty(property, BindingFlags.Instance | BindingFlags.NonPublic)!.DeclaringType != typeof(BaseEffect);
    }

    // Whether the class has the bonus. Some hooks only read a property; then that property must be overridden, too.
    private static bool IsDeclared(Type type, MethodInfo hook) =>
        hook.GetCustomAttribute<ReadsAttribute>() is not { } reads
        || type.GetProperty(reads.Property, BindingFlags.Instance | BindingFlags.NonPublic)!.DeclaringType != hook.DeclaringType;

    /// <summary>Marks a hook that reads a property. It has a bonus only where the property is overridden.</summary>
    [AttributeUsage(AttributeTargets.Method)]
    protected sealed class ReadsAttribute(string property) : Attribute
    {
        /// <summary>
        /// Looked up as a non-public instance property, so it must be protected. If a class
        /// declares both hook and property, it has no bonus itself; a subclass that overrides the
        /// property has one, since the declaring types then differ.
        /// </summary>
        public string Property { get; } = property;
    }

    /// <summary>The overridden members, named after the methods.</summary>
    [Flags]
    internal enum Hooks
    {
        /// <summary>
        /// FindOverridden parses method names into these members, with regard to case. Renaming a
        /// method without its member drops the bonus silently. Each value is a single bit, so that
        /// they can be combined.
        /// </summary>
        CreateEffectDamageBonusForAttack = 1,
        CreateEffectCappedDamageBonusForAttack = 1 << 1,
        CreateEffectDamageMalusForDefense = 1 << 2,
        CreateEffectCappedDamageMalusForDefense = 1 << 3,
        CreateEffectHealBonus = 1 << 4,
        CreateEffectHitsBonusForAttack = 1 << 5,
        CreateRangeBonusForMovement = 1 << 6,
        CreateRangeBonusForDangerZone = 1 << 7,
        CreateCritChanceBonus = 1 << 8,
        CreateAdditionalHits = 1 << 9,
        CreateOverrideDamageProfile = 1 << 10,
        PiercingBonusForAttack = 1 << 11,

        /// <summary>
        /// From here on the flags stand for reactions to events, read by HandlesEvents and
        /// ReactsForTargets, and not for bonuses.
        /// </summary>
        CreateHandleTriggerAbilities = 1 << 12,
        CreateHandleTriggerAbilitiesInternal = 1 << 13,
        CreateRemoveEffectTrigger = 1 << 14,
        CreateTargetTrigger = 1 << 15,
    }
}
