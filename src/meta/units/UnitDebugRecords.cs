namespace KalnMeta;

public class CheatUnitStatDto;

/// <summary>The values of units as the server computes them, to be compared with the client's.</summary>
public class GetUnitStatsResponseDto
{
    public class UnitStatsDto
    {
        public int power;
    }

    public Dictionary<string, UnitStatsDto>? units;
}
