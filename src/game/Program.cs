using System.Globalization;

// Texts are hashed and compared between machines, so the language of the environment must not matter.
CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
return Kaln.CommandLine.Run(args);
