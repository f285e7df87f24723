namespace Engine;

/// <summary>What takes long to make or to draw may come some frames after it was asked for, so that the game goes on meanwhile.</summary>
public static class Pace
{
    /// <summary>Off where single frames are looked at: all is there in the frame that asks for it.</summary>
    public static bool IsSpread { get; set; }
}
