import {
  ask,
  checklist,
  checkpoint,
  fillBlank,
  flashcards,
  HOW_TO_HAND_IN,
  HOW_TO_KEEP_A_LINK,
  HOW_TO_SCORE,
  heading,
  type Lesson,
  list,
  ordering,
  picture,
  questions,
  quiz,
  ratingBands,
  reflectStep,
  rubric,
  tip,
  trueFalse,
  upload,
  VIEWING_TIPS,
  vocabulary,
  warning,
} from './shared';

const pathPicture = picture(
  'livestream',
  'A stream travels from the camera through the encoder and the platform to the viewers. Below it, a scene is built from sources: a background, a camera and an overlay.',
);

const encoder = ask(
  'What does the encoder do?',
  [
    'It shrinks video so that it can be sent',
    'It counts the people who are watching',
    'It lights the face of the host evenly',
    'It removes rude words from the chat',
  ],
  0,
  'The encoder packs picture and sound into data that is small enough for the internet.',
);
const scene = ask(
  'What is a scene?',
  [
    'One message from a viewer',
    'A saved layout of the screen',
    'The delay before viewers see you',
    'The speed of your connection',
  ],
  1,
  'A scene is a layout of sources that you can switch to with one press.',
);
const streamKey = ask(
  'Which of these must you keep secret?',
  ['The title of your show', 'The name of a scene', 'The stream key', 'The frame rate'],
  2,
  'Anyone who has the stream key can broadcast on that channel.',
);

export const learn: Lesson = {
  title: 'How a Live Stream Works',
  description: 'Follow a picture from the camera to the viewers, and learn the words of streaming.',
  estimatedTime: '25 min',
  content: [
    heading('What Is Live Streaming?'),
    'Live streaming sends video over the internet while it is happening. A mother who works abroad can watch her son graduate at the same moment as everyone in the gym. Schools stream contests, churches stream Mass, and towns stream their fiestas. Viewers can answer at once by typing in the chat.',
    'A live show cannot be edited. Whatever the camera sees, the viewers see too. So streamers do their work before the show: they prepare every screen, test the sound and rehearse. You will learn all of that here. You will record your show instead of going live, so no stranger can watch, and the show uses no mobile data.',
    heading('From the Camera to the Viewers'),
    list(
      'The camera and the microphone capture your picture and your voice.',
      'The streaming program, such as OBS Studio, combines them with titles and music into one show.',
      'The encoder, a part of that program, shrinks the show so that it is small enough to send.',
      'The platform, a website that carries streams, receives it over the internet and passes a copy to each viewer.',
      "The viewers' phones unpack the video and play it, a few seconds after it happened.",
    ),
    heading('Words Streamers Use'),
    vocabulary(
      [
        'Source',
        'One thing that you put into your show: a camera, a picture, a text or a sound.',
        'My camera is one source, and my title is another.',
      ],
      [
        'Scene',
        'A saved layout of sources. One press switches from one scene to another.',
        'The Intro scene shows a title. The Main scene shows me.',
      ],
      [
        'Overlay',
        'Text or a picture that lies on top of the video.',
        'An overlay shows the score during the volleyball game.',
      ],
      [
        'Encoder',
        'The tool that packs picture and sound into data that is small enough to send.',
        'Without an encoder, the video would be far too big for our connection.',
      ],
      [
        'Bitrate',
        'How much data the stream sends each second. More is sharper, but needs faster internet.',
        'The stream kept freezing, so we lowered the bitrate.',
      ],
      [
        'Frames per second',
        'How many pictures are shown in each second, written as fps.',
        'Thirty frames per second are enough for a talk show.',
      ],
      [
        'Latency',
        'The delay between a real moment and the time when viewers see it.',
        'With a latency of ten seconds, answers in the chat come late.',
      ],
      [
        'Stream key',
        'A secret code that lets a program broadcast on a channel. Guard it like a password.',
        "Only our teacher knows the stream key of the school's channel.",
      ],
    ),
    heading('Four Platforms and What They Suit'),
    list(
      'YouTube Live suits long events, such as a recognition day, that people will watch again later.',
      'Facebook Live suits community events, because many families already follow the page of their school or barangay.',
      'Twitch is known for games and for long shows with a busy chat.',
      'TikTok LIVE suits tall video from a phone. Only adults may host there. Every platform has age rules, so a real school stream is run by a teacher.',
    ),
    tip(
      'Sound matters more than picture. People will stay with a blurry video if they can hear it well, but they leave a sharp one that they cannot understand. Always test the microphone first.',
    ),
    pathPicture,
    heading('Check Yourself'),
    quiz(encoder, scene, streamKey),
  ],
};

export const see: Lesson = {
  title: 'Watch a Show Being Set Up',
  description: 'Follow one student as she builds her scenes and tests her sound.',
  estimatedTime: '15 min',
  content: [
    pathPicture,
    'Dani is preparing "Parol Time", a five-minute show on making a paper lantern. She opens OBS Studio. The big black area is the preview, which shows what viewers would see. Near it are the lists of scenes and sources, and the audio mixer, which has a volume slider and a moving meter for each sound. Notice these five moves, here and in any set-up tutorial.',
    list(
      'She makes the scenes first: Intro, Main and Outro, the goodbye screen. With clear names she will not press the wrong one during the show.',
      'She stacks the sources. A source that is higher in the list covers those below it. Her name is hidden behind the camera picture, so she moves it to the top.',
      'She reads the meter. As she talks, it moves from green into yellow. When she laughs, it hits red, where sound can crackle. She lowers the microphone a little.',
      'She tries the transition, the way one scene changes into the next. She picks a short fade, and waits until it ends before she speaks.',
      'She records 20 seconds and plays them back. Her school ID can be read on the table! She puts it away and tests again.',
    ),
    ...VIEWING_TIPS,
  ],
};

export const follow: Lesson = {
  title: 'Build Your Scenes',
  description: 'Set up two scenes and clear sound, ready to record.',
  estimatedTime: '25 min',
  content: [
    heading('Step 1: Get the Program'),
    'Ask a parent or your teacher first. On a computer, install OBS Studio from its official site, obsproject.com. It is free; a site that asks you to pay for it is not the real one. On a phone, Streamlabs has scenes and sources too, but it may ask for an account, so use it only with an adult. The steps below use the names in OBS Studio.',
    tip(
      'Only a phone? Make paper scenes. Draw an Intro card and an Outro card, and fold a name card as your overlay. Record with the camera app. Hold a card in front of the lens, then take it away to switch to your Main scene.',
    ),
    heading('Step 2: Build the Intro Scene'),
    list(
      'Press + under "Scenes" and name the new scene Intro.',
      'Press + under "Sources" and add a color source. Choose a dark color as your background.',
      'Add a text source, and type the name of your show in big, light letters.',
      'Add a second text that says "Starting soon".',
      'Add an image source with a drawing or a photo of your own.',
      'Drag each source into place in the preview. Drag a corner to change its size.',
      'Check the list: the background must be at the bottom, or it will cover everything else.',
    ),
    heading('Step 3: Build the Main Scene'),
    list(
      'Make a second scene and name it Main.',
      'Add a "Video Capture Device" source and choose your camera. Put it at the height of your eyes, with the light in front of you.',
      'Add a text overlay with your first name and your subject. Keep it low on the screen, away from your face.',
      'Press Intro, then Main, and watch the transition. If you have time, build an Outro that says "Salamat!" in the same colors.',
    ),
    heading('Step 4: Set the Audio'),
    list(
      'Speak in your show voice, and watch the microphone meter in the "Audio Mixer".',
      'Move its slider until your voice reaches the yellow part, but never the red.',
      'If you add music of your own, keep it low in the green part, far below your voice.',
      'Wear earphones. Sound from a speaker goes back into the microphone and makes an echo.',
    ),
    heading('Step 5: Check the Settings, Then Record'),
    warning(
      'Press "Start Recording", not "Start Streaming". A real stream can be seen and copied by strangers, and you cannot take it back. Even in a recording, keep your address, your ID and other people out of the picture.',
    ),
    list(
      'Open "Settings", then "Stream". This is where a teacher would choose the platform and enter the stream key. Leave the key empty.',
      'Under "Video", set the output size to 1280x720 and the frames per second to 30. This is light work for a slow computer.',
      'Under "Output", find the bitrate. About 2500 Kbps (kilobits per second) suits this size. Note the folder where recordings are saved.',
      'Record 20 seconds, switch scenes once and stop. Open the file, then look and listen.',
    ),
    checkpoint(
      'Do you have at least two scenes, and can you hear your voice clearly in the test?',
      'Your studio is ready. OBS Studio remembers your scenes for next time.',
      'If the picture is black, close other apps that use the camera, and check that no source covers it. If the meter does not move, check that the microphone is chosen and not muted.',
    ),
  ],
};

export const interact: Lesson = {
  title: 'Control Room Check',
  description: 'Five activities on streaming words, safety and the order of a set-up.',
  estimatedTime: '15 min',
  content: [
    heading('Choose the Best Answer'),
    quiz(
      encoder,
      scene,
      ask(
        'Your microphone meter keeps hitting red. What should you do?',
        [
          'Raise the volume of the music',
          'Lower the microphone slider',
          'Switch to a different scene',
          'Raise the frames per second',
        ],
        1,
        'Red means too loud. Lower the slider until your voice reaches only the yellow part.',
      ),
      streamKey,
      ask(
        'Your name text is hidden behind the camera picture. How do you fix it?',
        [
          'Type it in bigger letters',
          'Move it higher in the source list',
          'Give the scene a clearer name',
          'Choose a slower transition',
        ],
        1,
        'A source that is higher in the list covers the sources below it.',
      ),
    ),
    heading('True or False?'),
    trueFalse(
      [
        'Viewers see a live stream at exactly the moment when it happens.',
        false,
        'Packing and sending take time. That delay is the latency.',
      ],
      [
        'A higher bitrate is always better.',
        false,
        'It looks sharper only if the internet can carry it. On a weak connection the stream freezes.',
      ],
      [
        'You can practice a whole show without the internet by recording it.',
        true,
        'A recording uses the same scenes and sound, but it is saved on your device.',
      ],
    ),
    heading('Put the Set-Up in Order'),
    ordering(
      'Install the streaming program',
      'Create an empty scene',
      'Add camera and microphone to the scene',
      'Set the level of that microphone',
      'Record a short test at that level',
      'Play the test and fix any problems',
      'Record the whole show',
    ),
    heading('Fill in the Blank'),
    fillBlank(
      ['The letters fps stand for ___ (three words).', 'frames per second'],
      ['The secret code that lets a program broadcast on a channel is the ___ (two words).', 'stream key'],
      ['Text or a picture that lies on top of the video is called an ___.', 'overlay'],
    ),
    heading('Answer, Then Flip the Card'),
    flashcards(
      ['What is a source?', 'One thing in a scene: a camera, a picture, a text or a sound.'],
      ['What is an encoder?', 'The tool that shrinks picture and sound so that they can be sent.'],
      ['What is bitrate?', 'How much data a stream sends each second.'],
      ['What is latency?', 'The delay between a real moment and the time when viewers see it.'],
      ['What is a transition?', 'The way one scene changes into the next, such as a fade.'],
    ),
  ],
};

export const simulate: Lesson = {
  title: 'Run a Pretend Broadcast',
  description: 'Switch scenes, watch the meters and answer the chat while you keep talking.',
  estimatedTime: '25 min',
  simulation: 'live-stream',
  content: [
    heading('Three Jobs at Once'),
    'A host must talk, switch scenes and read the chat, all at the same time. Practice that in the control room above. Here it is safe to press "Start Stream": no camera or microphone is used, and nothing is sent or recorded. The viewers, their messages and the meters are made up. Choose something that you can explain for two minutes, such as the rules of patintero.',
    tip(
      'One pretend viewer may ask, "Where are you?" Practice a safe answer: "I keep that private, but welcome to the show!" You never have to answer every message.',
    ),
    heading('Your Seven Tasks'),
    checklist(
      'Choose "Intro Scene", press "Start Stream" and wait for ten seconds.',
      'Switch to "Main Scene" and greet your viewers aloud.',
      'Find the "Mic" and "Music" meters. Spot a red bar, which means too loud.',
      'Talk for two to three minutes. Use "Screen Share" once, and answer two chat messages.',
      'Say goodbye, then switch to "Outro Scene".',
      'Read the clock, then press "Stop Stream".',
      'Review your show: write down one moment when you went silent, and what you could have said.',
    ),
  ],
};

export const practice: Lesson = {
  title: 'Record a Test Stream',
  description: 'Run your show for five minutes without stopping, as if it were live.',
  estimatedTime: '30 min',
  content: [
    heading('No Pause Button'),
    'Teach one small skill, such as folding a paper boat or playing three guitar chords. First write a rundown, a list of what happens when. For example: 0:00 Intro scene. 0:15 Main scene and greeting. 0:45 the three steps. 4:00 a question that a viewer might ask. 4:45 goodbye and Outro. If something goes wrong, tell the viewers what you are fixing and go on.',
    checklist(
      'My rundown is beside the camera.',
      'Other apps are closed, and notifications are off.',
      'Nothing private can be seen, and my family knows that I am recording.',
      'My face is lit from the front.',
      'My test was loud enough, and it did not crackle.',
      'I started a recording, not a stream.',
      'I showed the Intro scene for about 15 seconds.',
      'I switched to the Main scene and said what viewers would learn.',
      'I kept going for five minutes, even after a mistake.',
      'I said goodbye and switched scenes before I stopped.',
      'I watched the recording and wrote down three things to improve.',
    ),
    heading('Keep Your Test'),
    `Keep the recording, so that you can compare it with your final show. ${HOW_TO_KEEP_A_LINK}`,
    upload('Link to your five-minute test recording', 'video/*'),
    tip(
      'When your hands are busy, say what they are doing: "Now I fold this corner to the middle." That fills the silence, and it helps viewers who have a small screen.',
    ),
  ],
};

export const create: Lesson = {
  title: 'Record Your Final Show',
  description: 'Fix what your test revealed, then record the five-minute show in one take.',
  estimatedTime: '30 min',
  content: [
    heading('Your Task'),
    `Turn each of your three notes into an action. "My face was dark" becomes "Move the lamp to the front". "I ran out of words" becomes "Add one story to the rundown". Check the changes with a 20-second test. Then record the whole show, and do not edit it afterward. A small mistake that you handle calmly shows real skill. ${HOW_TO_HAND_IN}`,
    heading('What Your Show Must Have'),
    checklist(
      'About five minutes, recorded in one take',
      'At least two scenes, on the screen or on paper, including an Intro with the title',
      'At least two scene changes that do not cut off your words',
      'A clear voice with no crackle or echo, louder than any music',
      'A steady picture, lit from the front',
      'A readable overlay or name card that does not cover your face',
      'A greeting, one skill taught step by step, and a goodbye',
      'The same colors and lettering in every scene',
      'No private details, no copied music and nobody filmed without permission',
    ),
    heading('Hand It In'),
    upload('Link to your final five-minute show', 'video/*'),
    tip(
      'You do not go live for this task. If your school wants a real stream one day, a teacher opens YouTube Studio, chooses "Go live" and copies the stream key into OBS Studio. The channel must be approved for streaming first, and another adult should watch the chat.',
    ),
  ],
};

export const assess: Lesson = {
  title: 'Review Your Broadcast',
  description: 'Answer five questions, then score your show as a viewer would.',
  estimatedTime: '10 min',
  content: [
    heading('Knowledge Test'),
    quiz(
      encoder,
      ask(
        'A school stream keeps freezing on a weak connection. What can help?',
        [
          'Adding another overlay',
          'Lowering the bitrate',
          'Raising the frame rate',
          'Changing the stream key',
        ],
        1,
        'A lower bitrate sends less data, so a weak connection can keep up.',
      ),
      ask(
        'You ask a question, and viewers hear it ten seconds later. What is this delay called?',
        ['Bitrate', 'Latency', 'Overlay', 'Rundown'],
        1,
        'Latency is the time that a stream needs to reach its viewers.',
      ),
      ask(
        'A viewer asks which street you live on. What do you do?',
        [
          'Name only the nearest store',
          'Keep it private and go on',
          'Send it in a private message',
          'Show the view from the window',
        ],
        1,
        'You cannot know who is watching, and even small hints can show where you live.',
      ),
      streamKey,
    ),
    heading('Score Your Show'),
    `Watch your test for one minute, then your whole final show. Look for the three things that you meant to improve. ${HOW_TO_SCORE}`,
    rubric(
      ['Scenes and transitions: two or more scenes, changed without cutting off words', 20],
      ['Audio quality: a clear voice with no crackle or echo', 20],
      ['Video quality: steady and lit from the front', 15],
      ['Overlays: readable, and away from my face', 15],
      ['Delivery: a greeting, clear steps and a goodbye in five minutes', 15],
      ['Professional look: matching colors, and nothing private or copied', 15],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Would someone who joins late know what my show is about?',
      'Was the right scene on screen at every moment?',
      'Can I understand every word on a phone speaker?',
      'What did I say or do when something went wrong?',
      'Could a stranger learn where I live or study from this recording?',
    ),
  ],
};

export const reflect = reflectStep([
  'How did it feel to go on without a pause button?',
  'Which was hardest: talking, switching scenes or watching the sound? Why?',
  'What did your test recording show you that you had not noticed?',
  'What did you do to protect your privacy and that of your family?',
  'Which school event would be worth streaming, and whose permission would you need?',
]);
