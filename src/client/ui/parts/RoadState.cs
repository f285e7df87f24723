namespace KalnClient;

/// <summary>The state of a step on a road: to come, locked by a purchase or a condition, ready to be claimed or fought, or done.</summary>
public enum RoadState { Ahead, Locked, Ready, Done }
