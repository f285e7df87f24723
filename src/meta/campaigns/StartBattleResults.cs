namespace KalnMeta;

/// <summary>What the server says to a battle before it begins.</summary>
public interface IStartBattleResult;

public sealed record StartBattleSuccessResult(TempBattleData Data) : IStartBattleResult;

/// <param name="Error">Empty where the mode does not tell.</param>
public sealed record StartBattleErrorResult(TempBattleData Data, string Error) : IStartBattleResult;
