using KalnBattle;

namespace KalnClient;

/// <summary>The bond ends with one of them.</summary>
[Shows(EffectType.IceElementalBond)]
public sealed class IceElementalBondVisuals() : BindingEffectVisuals("SummonStart");
