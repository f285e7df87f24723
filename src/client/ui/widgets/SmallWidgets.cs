using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>A row of stars, of which a rank lights the first ones.</summary>
public sealed class RankView : Behaviour
{
    public Transform? rankStarsGroup;
    private int _oldRank;

    /// <summary>Rank 0 has the first star.</summary>
    public void SetRank(int rank) => Show(rank, isGained: false);

    /// <summary>Those that are new arrive.</summary>
    public void RankUp(int rank) => Show(rank, isGained: true);

    private void Show(int rank, bool isGained)
    {
        foreach (var (i, star) in (rankStarsGroup ?? Transform).Index())
        {
            star.SceneObject.SetActive(i <= rank);
            if (isGained && i <= rank && i > _oldRank) star.Pop((i - _oldRank - 1) * 0.15f, 2);
        }
        _oldRank = rank;
    }
}

/// <param name="socialUser">None for somebody who is not signed in.</param>
public sealed record BasicPlayerProfile(SocialUser? socialUser);

/// <summary>Shows by what name somebody is signed in, also when that changes.</summary>
public sealed class ProfileCard : Behaviour
{
    public TextLabel? displayName;
    private BasicPlayerProfile? _basicPlayerProfile;

    public void SetUserProfile(BasicPlayerProfile basicPlayerProfile) => _basicPlayerProfile = basicPlayerProfile;

    protected override void OnFrame()
    {
        if (displayName != null && _basicPlayerProfile?.socialUser is { } user) displayName.Text = user.displayName ?? "";
    }
}

/// <summary>Something urgent, which goes by itself.</summary>
public sealed class GameHudSpamAlert : Behaviour
{
    /// <summary>Seconds.</summary>
    public float showTime = 2;
    private float _timer = 999;

    /// <summary>Once more begins anew.</summary>
    public void Show()
    {
        _timer = 0;
        SceneObject.SetActive(true);
        this.Pop();
    }

    public void Hide() => SceneObject.SetActive(false);

    protected override void OnFrame()
    {
        if ((_timer += Clock.Delta) >= showTime) Hide();
    }
}
