namespace KalnBattle;

/// <summary>Hits the target and the enemies behind it, and puts webs on the target's tiles and all tiles behind.</summary>
public sealed class WebSprayAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.DirectTargetAttack)
{
    public int GetDamage(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);
    public TargetsSelector GetTilesSelector() => DSL.Tiles(DSL.Target) + DSL.AllTilesBehind(DSL.CasterTile, DSL.Target);
    public TargetsSelector GetEnemiesSelector() => DSL.Enemies(DSL.Caster, DSL.Units(GetTilesSelector(), unique: false));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAttackDamage(DSL.Caster, GetEnemiesSelector(), DSL.Direct(GetDamage(abilityState)), AbilityType)
        & DSL.AddEffect(EffectType.SpiderWeb, AbilityStateReference, GetTilesSelector());
}
