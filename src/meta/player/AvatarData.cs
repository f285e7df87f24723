/*
 * Pairs a picture id with a frame id and supplies default values where one of them is missing.
 */
namespace KalnMeta;

/// <summary>The picture of a player and its frame.</summary>
public record struct AvatarData(string? AvatarId, string? FrameId)
{
    public const string AVATAR_SEEN_KEY = "Avatar", FRAME_SEEN_KEY = "Frame";
    public const string DEFAULT_AVATAR = "sarma_almoric_01", UNKNOWN_AVATAR = "default", DEFAULT_FRAME = "frameDefault";

    public static AvatarData CreateDefault() => new(DEFAULT_AVATAR, DEFAULT_FRAME);
    /// <summary>
    /// Only null is replaced; an empty id is kept, unlike in CreateOrDefault.
    /// </summary>
    public static AvatarData CreateUnknown(string? avatar) => new(avatar ?? UNKNOWN_AVATAR, DEFAULT_FRAME);

    /// <summary>Returns the avatar with default values for the empty parts.</summary>
    public static AvatarData CreateOrDefault(string? avatarId, string? frameId) =>
        new(string.IsNullOrEmpty(avatarId) ? DEFAULT_AVATAR : avatarId, string.IsNullOrEmpty(frameId) ? DEFAULT_FRAME : frameId);

    /// <summary>
    /// Changes the struct in place, so a call on a copy leaves the stored value as it was.
    /// </summary>
    public void MakeValid()
    {
        if (string.IsNullOrEmpty(FrameId)) FrameId = DEFAULT_FRAME;
    }

    public override readonly string ToString() => $"AvatarId: {AvatarId}, FrameId: {FrameId}";
}
