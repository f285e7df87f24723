namespace KalnBattle;

/// <summary>An additional check of the caster by the ability itself.</summary>
/// <returns><see cref="TargetingRule.None"/>, or the reason why the caster cannot use the ability.</returns>
public delegate TargetingRule DynamicTargetingCasterRule(IEntity caster, List<IEntity> casterTiles);

/// <summary>An additional check of a target by the ability itself.</summary>
/// <returns><see cref="TargetingRule.None"/>, or the reason why the target is invalid.</returns>
public delegate TargetingRule DynamicTargetingTargetRule(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles);

/// <summary>The rules by which an ability chooses its targets.</summary>
/// <param name="isSelfCasting">Whether the caster uses the ability on itself. It then needs at least one other valid target.</param>
/// <param name="forceMeleeTarget">Whether a ranged caster next to an enemy can target only adjacent units.</param>
/// <param name="getDynamicInvalidCasterReason">The caster check. It is required if one of the rules refers to it, as is the target check. Abilities set both themselves.</param>
public struct TargetingOptions(
    bool isSelfCasting, TargetingRange range, RangedBool forceMeleeTarget, TargetingRule rules,
    DynamicTargetingCasterRule? getDynamicInvalidCasterReason = null, DynamicTargetingTargetRule? getDynamicInvalidTargetReason = null)
{
    public static readonly TargetingOptions BremNormalAttackOptions = new(
        false, TargetingRange.NormalAttack, RangedBool.IfRangedCaster, TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule);
    public static readonly TargetingOptions BremMeleeAttackOptions = new(
        false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy);
    public static readonly TargetingOptions KalnNormalAttackOptions = new(
        false, TargetingRange.NormalAttack, RangedBool.IfRangedCaster, TargetingRule.TargetIsEnemy);
    public static readonly TargetingOptions NormalAttackTileOptions = new(
        false, TargetingRange.NormalAttack, RangedBool.IfRangedCaster, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit);
    public static readonly TargetingOptions NormalHealingOptions = new(
        false, TargetingRange.NormalAttack, RangedBool.IfRangedCaster,
        TargetingRule.TargetIsHealable | TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget);
    public static readonly TargetingOptions DefaultAttackDamageOptions = new(
        false, TargetingRange.FromConfig, RangedBool.True, TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule);
    public static readonly TargetingOptions DefaultAbilityDamageOptions = new(
        false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule);
    public static readonly TargetingOptions AnyTileTargetingOptions = new(
        false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.AllowObscuredTarget);
    public static readonly TargetingOptions TileInRangeTargetingOptions = new(
        false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetMatchesDynamicRule);
    public static readonly TargetingOptions SelfCastIfValidCasterTargetingOptions = new(
        true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterMatchesDynamicRule | TargetingRule.CasterIsPossibleTarget);
    public static readonly TargetingOptions SelfCastIfEnemyInWeaponRangeOptions = new(
        true, TargetingRange.NormalAttack, RangedBool.IfRangedCaster, TargetingRule.TargetIsEnemy);
    public static readonly TargetingOptions SelfCastIfEnemyInConfigRangeOptions = new(
        true, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy);
    public static readonly TargetingOptions SelfCastIfEnemyAdjacentOptions = new(
        true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy);
    public static readonly TargetingOptions SelfCastIfFriendAdjacentOptions = new(
        true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsFriendly);

    public bool IsSelfCasting = isSelfCasting;
    public TargetingRange Range = range;
    public RangedBool ForceMeleeTarget = forceMeleeTarget;
    public TargetingRule Rules = rules;
    public DynamicTargetingCasterRule? GetDynamicInvalidCasterReason = getDynamicInvalidCasterReason;
    public DynamicTargetingTargetRule? GetDynamicInvalidTargetReason = getDynamicInvalidTargetReason;

    public TargetingOptions(TargetingOptions template, TargetingRule additionalRules = TargetingRule.None) : this(
        template.IsSelfCasting, template.Range, template.ForceMeleeTarget, template.Rules | additionalRules,
        template.GetDynamicInvalidCasterReason, template.GetDynamicInvalidTargetReason) { }

    public readonly bool IsTileTargeting => Rules.IsTileTargeting();
    public readonly bool IsMachineTargeting => Rules.IsMachineTargeting();
    public readonly bool IsActorTargeting => Rules.IsActorTargeting();
    public readonly bool IsUnitTargeting => (Rules & (TargetingRule.TargetIsTile | TargetingRule.TargetIsMachine | TargetingRule.TargetIsActor)) == 0;
    public readonly bool IsEnemyTargeting => Rules.IsEnemyTargeting();
    public readonly bool CanTargetCaster => (Rules & TargetingRule.CasterIsPossibleTarget) != 0;

    public static TargetingOptions CustomKalnNormalAttackOptions(TargetingRule extraRules) => new(KalnNormalAttackOptions, extraRules);
    public static TargetingOptions CustomBremNormalAttackOptions(TargetingRule extraRules) => new(BremNormalAttackOptions, extraRules);

    public static TargetingOptions SelfCastIfEnemyInCustomRangeOptions(int range) =>
        new(true, TargetingRange.CustomRange(range), RangedBool.False, TargetingRule.TargetIsEnemy);
}
