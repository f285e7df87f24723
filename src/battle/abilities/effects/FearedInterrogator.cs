namespace KalnBattle;

/// <summary>The owner deals more damage to frightened targets, with extra hits on those of chaos.</summary>
public sealed class FearedInterrogator_OwnerEffect() : BonusEffect(TriggeredAbilityType.FearedInterrogator)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), AttacksTheFrightened);
    protected override EffectBonus? AttackHits => Plus(Variable(Var.extraHits), AttacksTheFrightened & TargetHas(UnitTrait.Chaos));

    private AbilityTrigger AttacksTheFrightened => OwnerAttacks & DSL.HasEffect(DSL.Target, EffectType.FearedInterrogator_Target);
}

/// <summary>Marks targets as frightened: those that are stunned or pinned, or next to a friend of the Umbrathi faction.</summary>
public sealed class FearedInterrogator_TargetEffect() : BaseEffect(TriggeredAbilityType.FearedInterrogator)
{
    protected override TargetsSelector Targets
    {
        get
        {
            var targets = DSL.ValidNormalAttackTargets(DSL.Owner, DSL.Tiles(DSL.Owner));
            var friends = DSL.UnitsFromFaction(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, UnitFaction.Umbrathi);
            return DSL.Unique(
                DSL.EntitiesWithEffects(targets, [EffectType.Stunned, EffectType.Pinned])
                + DSL.Filter(targets, DSL.Any(DSL.AdjacentUnits(DSL.ActiveTarget, unique: true), DSL.Contains(friends, DSL.ActiveTarget))));
        }
    }
}
