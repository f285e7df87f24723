namespace KalnBattle;

/// <summary>A check of its own that an ability makes of its caster.</summary>
/// <returns><see cref="TargetingRule.None"/>, or the reason why the caster may not.</returns>
public delegate TargetingRule DynamicTargetingCasterRule(IEntity caster, List<IEntity> casterTiles);

/// <summary>A check of its own that an ability makes of a target.</summary>
/// <returns><see cref="TargetingRule.None"/>, or the reason why it may not be targeted.</returns>
public delegate TargetingRule DynamicTargetingTargetRule(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles);

/// <summary>How an ability chooses its targets.</summary>
/// <param name="isSelfCasting">The caster casts it on itself; the targets found decide whether it may.</param>
/// <param name="forceMeleeTarget">A ranged caster that is caught in melee reaches only adjacent targets.</param>
/// <param name="getDynamicInvalidCasterReason">Needed where a rule names it, as the next one. An ability fills both in by itself.</param>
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
