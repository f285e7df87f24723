namespace KalnClient;

/// <summary>A line that follows its two ends.</summary>
public sealed class PersistentLineRenderer : Engine.Behaviour;
