
namespace KalnClient;

public sealed class AchievementsPage : MenuPage
{
    public const string New = "New", Rich = "Rich", Over = "Over";

    public override string Name => "achievementscreen";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (New, menus => menus.viewCommandExecutor.ToAchievements()),
        (Rich, menus =>
        {
            Grow();
            menus.viewCommandExecutor.ToAchievements();
        }),
        (Over, menus =>
        {
            Grow(battles: 12);
            var achievements = menus.Player.AchievementProgression;
            foreach (var achievement in achievements.GetAllAchievements().Skip(1))
                while (!achievement.GetCurrentMilestone().IsClaimed()) achievements.ClaimReward(achievement.Id, isCheat: true);
            menus.viewCommandExecutor.ToAchievements();
        }),
    ];
}
