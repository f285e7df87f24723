/*
 * Holds basic attacks, healing and repair that other abilities build on. NormalAttackAbility
 * supplies the hit, its event and its prediction, and its subclasses replace the damage or what
 * follows the hit. HealAbility computes an amount from the caster's attack and weapon, which
 * RepairAbility borrows as its default.
 */
namespace KalnBattle;

// Abilities of no unit in particular. The weapon attacks of the current roster are in WeaponAttacks.cs.

/// <summary>Does nothing, with the reach of a weapon.</summary>
public sealed class TestAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Nothing();
}

/// <summary>One hit with the caster's attack, of no damage profile.</summary>
public class NormalAttackAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;
    /// <summary>
    /// There is no limit by count here; HitAndRunAbility overrides this to set one.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    /// <summary>The damage of a hit.</summary>
    public virtual IAmountFormula AttackAmount(AbilityState abilityState) => DSL.StatAmount(DSL.Caster, StatType.Attack);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => Attack(abilityState);

    /// <summary>
    /// Kept apart from CreateBehaviour so that a subclass can append to it. The event comes after
    /// the damage, so abilities that react to a normal attack see its result.
    /// </summary>
    protected AbilityBehaviour Attack(AbilityState abilityState) =>
        DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, AttackAmount(abilityState), AbilityType) & DSL.EvaluateAbilities(EventTriggerType.NormalAttack);

    /// <summary>
    /// Uses the same AttackAmount as the real hit, averaged, with a fixed count of one hit. A
    /// subclass that overrides AttackAmount therefore changes damage and prediction together.
    /// </summary>
    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor) =>
        BattleQuery.GetAttackPrediction(
            entities.Caster, entities.Target, entities.CasterTile, AbilityType, () => AttackAmount(abilityState).CalculateAverage(entities), static () => 1,
            bypassArmor);
}

/// <summary>
/// Inherits everything, and differs from the normal attack only by its type.
/// </summary>
public sealed class RandomAttackAbility : NormalAttackAbility;

public sealed class NormalBossAttackAbility : NormalAttackAbility
{
    /// <summary>Enemies next to the boss.</summary>
    public TargetsSelector PossibleTargets() => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.UnitFeetTiles, unique: true));
}

/// <summary>Hits with a damage of its own, whatever the caster's attack.</summary>
public sealed class ParthianArrowAttackAbility : NormalAttackAbility
{
    /// <summary>
    /// Replaces the attack stat with the configured dmg, for the hit and for its prediction.
    /// </summary>
    public override IAmountFormula AttackAmount(AbilityState abilityState) => DmgDamage(abilityState);
}

/// <summary>Attacks once in a turn, and retreats.</summary>
public sealed class HitAndRunAbility : NormalAttackAbility
{
    /// <summary>
    /// Tiles are rated by their distance to enemies and by their general utility.
    /// </summary>
    private readonly UtilityDefinition _retreatDefinition = new([new(UtilityType.MaxDistanceToEnemies), new(UtilityType.Tile)]);

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    /// <summary>
    /// The attack comes first, from the tile where the target was valid; the retreat then covers up
    /// to maxMov.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        Attack(abilityState) & DSL.PerformAIMovement(DSL.Caster, Constant(Const.maxMov), _retreatDefinition);
}

/// <summary>Heals as much as the caster's strongest weapon would hurt.</summary>
public sealed class HealAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalHealingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// Static and fed with a factory so that RepairAbility can use it too. An attack of 10 with at
    /// most 3 hits heals 30. The maximum with one keeps a caster whose weapons give 0 hits at 10
    /// instead of 0.
    /// </summary>
    public static IAmountFormula HealAmount(DSLFactory dsl) =>
        dsl.Multiply(dsl.StatAmount(dsl.Caster, StatType.Attack), dsl.Max(dsl.WeaponHighestHits(dsl.Caster), dsl.One));

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Heal(DSL.Caster, DSL.Target, HealAmount(DSL));
}

/// <summary>Mends a friend next to the caster.</summary>
public class RepairAbility() : ADeprecatedActiveAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.IfRangedCaster, TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    public virtual IAmountFormula RepairAmount() => HealAbility.HealAmount(DSL);
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // Comes first, so that a damaged enemy is refused as an enemy and never reaches the repair
        // check.
        if (target.IsEnemy(caster, State)) return TargetingRule.TargetIsFriendly;
        // What isn't a unit passes here. A unit needs something to mend: missing stats or effects
        // that a repair removes.
        return !target.IsUnit() || AttackQuery.EntityCanBeRepaired(target, HealScope.Unit, hasStatsMissing: true, removeEffects: true)
            ? TargetingRule.None
            : TargetingRule.TargetIsRepairable;
    }

    /// <summary>
    /// Returns the concrete behaviour type, which lets Repair_GalvanicFieldAbility append its
    /// attack. The repair is reported as ActiveAbilityType.Repair, also when it comes from a
    /// subclass.
    /// </summary>
    protected override AbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.Repair(DSL.Caster, DSL.Target, RepairAmount(), ActiveAbilityType.Repair);
}
