namespace KalnBattle;

/// <summary>Sylvarin enemies deal more damage to the owner, and nothing lowers the number of their hits.</summary>
public sealed class RevealedEffect() : BonusEffect(ActiveAbilityType.Reveal)
{
    protected override EffectBonus? DefenceDamage => EffectBonus.ForPercentIncrease(SylvarinStrikesOwner, Constant(Const.extraDmgPct), DSL.Effect, EffectType);
    protected override EffectBonus? AttackHits => EffectBonus.ForReset(SylvarinStrikesOwner, SourceUnit, EffectType);

    private AbilityTrigger SylvarinStrikesOwner => DSL.OwnerIsTarget & DSL.AreEnemies(DSL.Owner, DSL.Actor) & DSL.HasFaction(DSL.Actor, UnitFaction.Sylvarin);
}
