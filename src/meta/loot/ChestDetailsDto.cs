namespace KalnMeta;

/// <summary>A chest that the server gave, with the seed that rolls it.</summary>
public record ChestDetailsDto
{
    public ChestId chestId;
    public int seed;
}
