namespace KalnClient;

/// <summary>The point up to which a replay plays without a pause.</summary>
public enum ReplayMode { StepByStep = 0, UntilEnd = 1, UntilStep = 2, UntilDivergence = 3 }
