using Engine;

namespace KalnClient;

/// <summary>Lets the buttons of every screen be heard.</summary>
public static class ButtonSounds
{
    /// <summary>For the world that is being filled, once.</summary>
    public static void Start()
    {
        SceneObject? emitter = null;
        SoundBanks.Load(SoundFiles.Of("general"), loaded =>
        {
            if (loaded) Button.AnyClicked.Add(_ =>
            {
                // Whoever leaves a battle destroys all that is there.
                if (emitter == null) emitter = new("ButtonSounds") { KeepAcrossScenes = true };
                SoundBanks.Post("buttonGeneralClick", emitter, null);
            });
        });
    }
}
