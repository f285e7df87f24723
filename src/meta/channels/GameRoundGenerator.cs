namespace KalnMeta;

/// <summary>Makes ids for battles against the guild boss.</summary>
public interface IGameRoundGenerator
{
    string GenerateId();
}

public sealed class GameRoundGenerator : IGameRoundGenerator
{
    public string GenerateId() => $"{Guid.NewGuid()}";
}
