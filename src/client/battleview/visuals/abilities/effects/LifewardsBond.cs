using KalnBattle;

namespace KalnClient;

/// <summary>Whoever is bound, and to whom.</summary>
[Shows(EffectType.Lifewards_BondEffect)]
public sealed class LifewardsBondEffectVisuals : BindingEffectVisuals;
