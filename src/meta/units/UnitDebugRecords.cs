namespace KalnMeta;

public class CheatUnitStatDto;

/// <summary>What the server makes of units, to compare with the client.</summary>
public class GetUnitStatsResponseDto
{
    public class UnitStatsDto
    {
        public int power;
    }

    public Dictionary<string, UnitStatsDto>? units;
}
