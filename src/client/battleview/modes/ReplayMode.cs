namespace KalnClient;

/// <summary>How far a recorded battle goes on.</summary>
public enum ReplayMode { StepByStep = 0, UntilEnd = 1, UntilStep = 2, UntilDivergence = 3 }
