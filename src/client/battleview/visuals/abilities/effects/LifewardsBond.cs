using KalnBattle;

namespace KalnClient;

/// <summary>Who takes whose wounds.</summary>
[Shows(EffectType.Lifewards_BondEffect)]
public sealed class LifewardsBondEffectVisuals : BindingEffectVisuals;
