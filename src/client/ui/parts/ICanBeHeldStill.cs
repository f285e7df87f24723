namespace KalnClient;

/// <summary>What a finger moves that is no list.</summary>
public interface ICanBeHeldStill
{
    /// <summary>A lesson points at something there.</summary>
    bool IsHeldStill { get; set; }
}
