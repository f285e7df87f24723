namespace KalnClient;

/// <summary>An object other than a list that can be dragged by a finger.</summary>
public interface ICanBeHeldStill
{
    /// <summary>Whether the object must not move, because a tutorial points at something on it.</summary>
    bool IsHeldStill { get; set; }
}
