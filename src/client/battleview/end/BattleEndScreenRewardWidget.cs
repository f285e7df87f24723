/*
 * Loads a reward through the base class but keeps it out of sight until AnimateShow is called.
 * Both Show overloads end in WaitHidden, and AnimateShow reverses that by switching the inner
 * widget on and playing the show clip with a sound.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>A reward that stays invisible until its turn comes.</summary>
public class BattleEndScreenRewardWidget : WrappedRewardWidget
{
    private const float Seconds = 0.25f;
    internal ClipPlayer Animation = null!;
    internal Clip ShowAnimation = null!, HideAnimation = null!;

    public override void Show(PossibleReward reward, RewardWidget.Options options)
    {
        base.Show(reward, options);
        WaitHidden();
    }

    public override void Show(LootReward reward, RewardWidget.Options options)
    {
        base.Show(reward, options);
        WaitHidden();
    }

    public void AnimateShow()
    {
        // WaitHidden switched this object off, so it must be on again for the clip to be seen.
        RewardWidget.SceneObject.SetActive(true);
        Animation.Play(ShowAnimation.Name);
        SoundPlayer.Instance?.OnBattleEndReward();
        RewardWidget.OnFullyVisible(Seconds);
    }

    protected override void Build()
    {
        base.Build();
        Animation = RewardWidgetContainer.SceneObject.Add<ClipPlayer>();
        // The pop curve gets the elapsed share of the clip: 0.125 seconds gives 0.5.
        ShowAnimation = new("Show", Seconds) { Pose = (transform, time) => transform.LocalScale = Reveal.Pop(time / Seconds, 1.9f) };
        HideAnimation = new("Hide", 0) { Pose = (transform, _) => transform.LocalScale = Vector3.One };
        Animation.Add(ShowAnimation);
        Animation.Add(HideAnimation);
    }

    private void WaitHidden()
    {
        RewardWidget.SceneObject.SetActive(false);
        Animation.Play(HideAnimation.Name);
    }
}
