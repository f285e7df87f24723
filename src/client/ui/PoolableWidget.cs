using Engine;

namespace KalnClient;

/// <summary>A widget that the pool lends.</summary>
public abstract partial class PoolableWidget : Behaviour;
