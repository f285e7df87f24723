using KalnBattle;

namespace KalnClient;

/// <summary>The bond lasts until one of the two units dies.</summary>
[Shows(EffectType.IceElementalBond)]
public sealed class IceElementalBondVisuals() : BindingEffectVisuals("SummonStart");
