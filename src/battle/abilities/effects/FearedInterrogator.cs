namespace KalnBattle;

/// <summary>Against those it has frightened, with more hits if they are of Chaos.</summary>
public sealed class FearedInterrogator_OwnerEffect() : BonusEffect(TriggeredAbilityType.FearedInterrogator)
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), AttacksTheFrightened);
    protected override EffectBonus? AttackHits => Plus(Variable(Var.extraHits), AttacksTheFrightened & TargetHas(UnitTrait.Chaos));

    private AbilityTrigger AttacksTheFrightened => OwnerAttacks & DSL.HasEffect(DSL.Target, EffectType.FearedInterrogator_Target);
}

/// <summary>Whom the owner has at its mercy: targets that are held fast, or stand next to a friend of its faction.</summary>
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
