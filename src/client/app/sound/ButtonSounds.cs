using Engine;

namespace KalnClient;

/// <summary>Lets the buttons of every screen be heard.</summary>
public static class ButtonSounds
{
    /// <summary>For the world that is being filled, once.</summary>
    public static void Start()
    {
        SceneObject emitter = new("ButtonSounds") { KeepAcrossScenes = true };
        SoundBanks.Load(SoundFiles.Of("general"), loaded =>
        {
            if (loaded) Button.AnyClicked.Add(_ => SoundBanks.Post("buttonGeneralClick", emitter, null));
        });
    }
}
