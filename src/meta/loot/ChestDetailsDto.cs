namespace KalnMeta;

/// <summary>A chest from the server, with the seed for drawing its content.</summary>
public record ChestDetailsDto
{
    public ChestId chestId;
    public int seed;
}
