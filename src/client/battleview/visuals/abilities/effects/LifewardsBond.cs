using KalnBattle;

namespace KalnClient;

/// <summary>Shows which unit takes the damage of which other one.</summary>
[Shows(EffectType.Lifewards_BondEffect)]
public sealed class LifewardsBondEffectVisuals : BindingEffectVisuals;
