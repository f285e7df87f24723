using KalnBattle;

namespace KalnClient;

/// <summary>The bars above a unit.</summary>
public sealed class KalnUnitHud : Engine.Behaviour;
