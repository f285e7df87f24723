namespace KalnMeta;

/// <summary>The server's answer when a battle is to begin.</summary>
public interface IStartBattleResult;

public sealed record StartBattleSuccessResult(TempBattleData Data) : IStartBattleResult;

/// <param name="Error">The reason; empty where the mode does not tell it.</param>
public sealed record StartBattleErrorResult(TempBattleData Data, string Error) : IStartBattleResult;
