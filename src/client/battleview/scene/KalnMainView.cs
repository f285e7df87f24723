namespace KalnClient;

/// <summary>The root of the battle scene.</summary>
public sealed partial class KalnMainView : Engine.Behaviour;
