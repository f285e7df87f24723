using KalnCore;

namespace KalnClient.Tests;

public class SettingsTests
{
    /// <summary>Full volume is 0 decibels, which must not pass for something that was never chosen.</summary>
    [Fact]
    public void Choices_survive_in_the_file()
    {
        var text = Json.SerializeIgnoreDefaults(new SettingsData { soundVolume = 0, musicVolume = -80, screenShake = 0, BattleSpeed = BattleSpeed.Fastest });
        var data = Json.DeserializeObject<SettingsData>(text, "settings")!;
        Assert.Equal((0, -80, 0, BattleSpeed.Fastest), (data.soundVolume, data.musicVolume, data.screenShake, data.BattleSpeed));
    }

    [Theory, InlineData(0, 0), InlineData(-20, -3.45), InlineData(-40, -8.32), InlineData(-80, -80)]
    public void Half_way_is_not_half_as_loud(float value, float decibels) => Assert.Equal(decibels, SoundPlayer.LinearToDecibel(value), 0.01f);
}
