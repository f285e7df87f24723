/*
 * Shows a guild quest's title, remaining time, icon and two rewards. Build creates the children
 * once, so it has to run before Show, which stores the timer callback, sets the title and hands
 * over to UpdateContent. UpdateContent can then be called alone to refresh rewards, countdown,
 * place and lock, as GuildQuestWidget does on progress. The two tap handlers fill the reward
 * tooltips when asked and depend on no quest.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The description of a guild's quest with its rewards: experience for the guild, and coins for members who take part.</summary>
public sealed class GuildQuestHeader : PoolableWidget
{
    private const float SignSize = 64;

    private Image _icon = null!;
    private Localize _title = null!, _guildXpRewardText = null!, _playerRewardText = null!;
    private SceneObject _guildXpRewardCollected = null!, _playerParticipationLocked = null!, _playerReward = null!;
    private TextLabel _playerParticipationPosition = null!;
    private Countdown _questTimedComponent = null!;
    private Action? _onTimerFinished;

    /// <param name="onTimerFinished">Called when the quest's time is over.</param>
    public void Show(IGuildQuestModel quest, Action? onTimerFinished)
    {
        // Stored before UpdateContent runs, which passes it to the countdown; later refreshes
        // reuse it without the caller giving it again.
        _onTimerFinished = onTimerFinished;
        KalnLocalization.Ui.QuestScreen_QuestLocalization(_title, quest);
        UpdateContent(quest);
    }

    public void UpdateContent(IGuildQuestModel quest)
    {
        ShowRewards(quest);
        _questTimedComponent.Show(quest.GetValidUntil(), Player.TimeSource, KalnLocalization.Ui.QuestScreen_TimedQuestTimer, _onTimerFinished);
        KalnWidgets.ShowQuestIcon(quest, _icon, quest.Status() == QuestStatus.Running ? "violet+30" : "gold");
        // The place is asked for only once the quest has a claim date; until then it is null and
        // its label stays hidden.
        var (isLocked, position) = (quest.IsParticipationLocked(), quest.HasClaimDate() ? quest.GetParticipationPosition() : null);
        _playerParticipationPosition.SceneObject.SetActive(position != null);
        // Places count from zero, so position 0 is shown as 1.
        if (position is { } place) _playerParticipationPosition.Say("UI/Home_Place", ("PLACE", place + 1));
        _playerParticipationLocked.SetActive(isLocked);
        // The group fades the whole pill, with sign, amount and lock, to 45%. The else value
        // restores it when the same header later shows an unlocked quest.
        _playerReward.GetOrAddComponent<CanvasGroup>().Alpha = isLocked ? 0.45f : 1;
        if (isLocked) _playerReward.Transform.Explain(KalnLocalization.Guilds.GuildQuests_Widget_Tooltip_Personal_Reward_Locked, ArrowPosition.Up);
        else _playerReward.Transform.Explain(HandleOnPersonalRewardTapped, ArrowPosition.Up);
    }

    public void HandleOnGuildRewardTapped(DynamicTooltipDefinition rows)
    {
        rows.AddInfo("UI/GuildMissions_Widget_Tooltip_Guild_Reward").AddSeparator();
        Describe(rows, ResourceType.guildXp);
    }

    public void HandleOnPersonalRewardTapped(DynamicTooltipDefinition rows)
    {
        rows.AddInfo("UI/GuildMissions_Widget_Tooltip_Personal_Reward").AddSeparator();
        Describe(rows, ResourceType.guildCredits);
        rows.AddSeparator().AddInfo("UI/GuildMissions_Widget_Tooltip_Personal_Reward_Based_On_Contribution");
    }

    protected override void Build()
    {
        this.AsRow(18);
        _icon = Sign("quest", "violet+30", this, SignSize);
        var words = Stack(this, 6).Grow();
        _title = Text("", "heading", words).SceneObject.Add<Localize>();
        _questTimedComponent = Countdown.On(Text("", "caption", words).In("muted+20")).Explain(rows => rows.AddDescription(KalnLocalization.Ui.QuestScreen_TimedQuestTooltip));
        var rewards = Row(words, 14);
        var guild = Amount(rewards, ResourceType.guildXp, out _guildXpRewardText);
        _guildXpRewardCollected = Sign("check", "green+20", guild, 30).SceneObject;
        guild.Explain(HandleOnGuildRewardTapped, ArrowPosition.Up);
        var own = Amount(rewards, ResourceType.guildCredits, out _playerRewardText);
        _playerParticipationLocked = Sign("lock", "muted+20", own, 30).SceneObject;
        _playerReward = own.SceneObject;
        // Placed beside the player's pill and not in it, so the fading of a locked reward doesn't
        // reach it.
        _playerParticipationPosition = Text("", "body", rewards).In("gold");

        // Builds one reward pill and returns it, so that the caller can append a check or lock
        // after the amount. The text stays empty until ShowRewards fills its Localize.
        static HorizontalLayout Amount(EngineObject parent, ResourceType type, out Localize text)
        {
            var row = Row(parent, 8, "pill");
            row.Padding = new(12, 16, 4, 4);
            Sign(RewardWidget.SignOf(type), row, 38);
            text = Text("", "body", row).SceneObject.Add<Localize>();
            return row;
        }
    }

    /// <summary>Shows the rewards. The part for the player's own contribution is left out.</summary>
    public void ShowRewards(IGuildQuestModel quest)
    {
        // Null before the claim date, and also when none of the rewards is in guild credits; the
        // tiers are then used below.
        var claimed = quest.HasClaimDate() ? quest.Rewards().Select(reward => reward.Reward).FirstOrDefault(reward => reward?.IsGuildCreditReward() == true) : null;
        // The lock is tested first: a player who is locked out sees 0 even if the quest has been
        // claimed.
        if (quest.IsParticipationLocked()) KalnLocalization.Guilds.GuildCreditsReward(_playerRewardText, 0, null);
        else if (claimed != null) KalnLocalization.Guilds.GuildCreditsReward(_playerRewardText, claimed.Amount, null);
        else
        {
            // Before a claim the amount depends on the tier reached, so the credits of the last
            // and the first tier are both passed on. Without a template, or with an empty one,
            // both are 0.
            var tiers = quest.GetRewardTierTemplate();
            KalnLocalization.Guilds.GuildCreditsReward(_playerRewardText, CreditsOf(tiers?.LastOrDefault()), CreditsOf(tiers?.FirstOrDefault()));
        }
        _guildXpRewardCollected.SetActive(quest.HasClaimDate());
        KalnLocalization.Guilds.GuildXpReward(_guildXpRewardText, quest.GetXpRewardAmount());
    }

    /// <summary>
    /// Adds up the entries whose id equals the enum's name: credits of 30 and 20 beside 500 of
    /// another resource give 50. A missing tier or reward list gives 0.
    /// </summary>
    private static int CreditsOf(RewardTierConfigDto? tier) => tier?.rewards?.Where(reward => reward.id == $"{ResourceType.guildCredits}").Sum(reward => reward.amount) ?? 0;

    private static void Describe(DynamicTooltipDefinition rows, ResourceType resource) =>
        rows.AddTitle(label => KalnLocalization.Resources.ResourceTitle(label, ResourceCategory.Global, $"{resource}", 100, null))
            .AddDescription(label => KalnLocalization.Resources.ResourceDescription(label, resource, null));
}
